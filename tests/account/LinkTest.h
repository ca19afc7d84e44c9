#pragma once

#include "account/sdk/LinkAuth.h"
#include "tests/TestGame.h"

// The account link beside its servers, without any scene.
class LinkTest : public TestGame {
  protected:
    static QuelorLink::LinkAuth& Auth() { return QuelorLink::LinkAuth::Get(); }

    void Initialize(QuelorLink::LinkContext context = {}) {
        context.Config.LinkAccessToken = "bearer";
        context.Config.LinkBaseUrl = servers->Url();
        QuelorLink::LinkSystem::Initialize(std::move(context));
    }

    void Login() { ASSERT_TRUE(Await(Auth().LoginToLinkServer()).Result.IsSuccess()); }

    template <class T>
    T Await(const Platform::Later<T>& operation) {
        StepUntil([&] { return operation.Done(); });
        return operation.Result();
    }

    // From now on, in place of the account server's own answer.
    void AnswerWith(const std::string& path, int status, std::string body) {
        servers->Http.Handle(path, [=, this](const Server::HttpRequest& request) {
            lastRequest = request;
            return Server::HttpAnswer{.Status = status, .Body = body};
        });
    }
    void Refuse(const std::string& path, const std::string& error) {
        AnswerWith(path, 400, R"({"error":")" + error + R"(","error_description":"x"})");
    }

    Server::HttpRequest lastRequest;
};
