#pragma once

#include "assets/providers/ResourceProvider.h"

namespace Foundation {

// Files of the asset system's own, read or fetched whole and then converted.
class DataProvider : public ResourceProvider {
  public:
    // Those of a start give no reason for what is missing: it may well be.
    explicit DataProvider(bool ignoresFailures = false) : _ignoresFailures(ignoresFailures) {}
    bool IgnoresFailures() const override { return _ignoresFailures; }
    void ProvideAsync(RequestHandle request) override;

  protected:
    virtual Result<AnyAsset> Convert(const std::string& path, std::string bytes,
                                     const WantedType& type) const = 0;
    virtual std::string WhyNotFetched(const std::string& url, const std::string& error) const;

  private:
    void Fetch(const RequestHandle& request) const;
    void Fail(const RequestHandle& request, const std::string& error) const;

    const bool _ignoresFailures;
};

class TextDataProvider final : public DataProvider {
  public:
    using DataProvider::DataProvider;
    std::string Name() const override { return "TextDataProvider"; }
    const WantedType& DefaultType() const override { return WantedType::Of<std::string>(); }

  private:
    Result<AnyAsset> Convert(const std::string& path, std::string bytes, const WantedType&) const override;
};

// Gives any class that is registered with a reader.
class JsonDataProvider final : public DataProvider {
  public:
    using DataProvider::DataProvider;
    std::string Name() const override { return "JsonDataProvider"; }

  private:
    Result<AnyAsset> Convert(const std::string& path, std::string bytes,
                             const WantedType& type) const override;
};

// A file's bytes as they are.
class RawDataProvider final : public DataProvider {
  public:
    using Bytes = std::vector<uint8_t>;

    using DataProvider::DataProvider;
    std::string Name() const override { return "RawDataProvider"; }
    const WantedType& DefaultType() const override { return WantedType::Of<Bytes>(); }

  private:
    Result<AnyAsset> Convert(const std::string& path, std::string bytes, const WantedType&) const override;
    std::string WhyNotFetched(const std::string& url, const std::string& error) const override;
};

}
