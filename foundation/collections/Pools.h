#pragma once

#include <concepts>
#include <memory>
#include <utility>
#include <vector>

#include "foundation/collections/FastCollection.h"

namespace Foundation {

// For objects that want to know when a pool hands them out, takes them back or drops them.
class BasePoolable {
  public:
    virtual ~BasePoolable() = default;
    virtual void OnAcquired() {}
    virtual void OnDestroyed() {}
    virtual void OnReleased() {}
};

// Objects that are used again instead of made anew. The pool owns them, also those that are handed out.
// Nothing uses it yet.
template <class T>
class AbstractPool {
  public:
    // Keeps at most maxSize free items, all of them when that is not above 0.
    explicit AbstractPool(int maxSize = -1) : _maxSize(maxSize) {}
    virtual ~AbstractPool() = default;

    // None where none can be made.
    virtual T* Acquire() {
        if (_freeItems.IsEmpty()) Grow(1);
        if (_freeItems.IsEmpty()) return nullptr;
        _activeItems.Add(_freeItems.Take());
        T* item = _activeItems[_activeItems.Count() - 1].get();
        OnAcquired(*item);
        return item;
    }

    // False, and nothing happens, for what this pool has not handed out.
    virtual bool Release(T* item) {
        for (int i = _activeItems.Count() - 1; i >= 0; --i) {
            if (_activeItems[i].get() != item) continue;
            std::unique_ptr<T> released = std::move(_activeItems[i]);
            _activeItems.RemoveAt(i);
            OnReleased(*item);
            if (_maxSize > 0 && _freeItems.Count() >= _maxSize) {
                OnDestroyed(*item);
            } else {
                _freeItems.Add(std::move(released));
            }
            return true;
        }
        return false;
    }

    // Makes free items in advance.
    virtual void Grow(int count) {
        if (count < 0) Throw::ArgumentOutOfRangeException_Negative(ExceptionArgument::count);
        for (int i = 0; i < count; ++i) {
            if (auto item = CreateItem()) _freeItems.Add(std::move(item));
        }
    }

  protected:
    virtual std::unique_ptr<T> CreateItem() = 0;
    virtual void OnAcquired(T& item) {
        if constexpr (std::derived_from<T, BasePoolable>) item.OnAcquired();
    }
    virtual void OnReleased(T& item) {
        if constexpr (std::derived_from<T, BasePoolable>) item.OnReleased();
    }
    virtual void OnDestroyed(T& item) {
        if constexpr (std::derived_from<T, BasePoolable>) item.OnDestroyed();
    }

  private:
    FastCollection<std::unique_ptr<T>> _freeItems;
    FastCollection<std::unique_ptr<T>> _activeItems;
    int _maxSize;
};

// Nothing uses it yet.
template <class T>
class ObjectPool : public AbstractPool<T> {
  public:
    using AbstractPool<T>::AbstractPool;

  protected:
    std::unique_ptr<T> CreateItem() override { return std::make_unique<T>(); }
};

// Temporary lists: auto names = ListPool<std::string>::Acquire(); gives an empty one that goes back by
// itself. Nothing uses it yet.
template <class T>
class ListPool {
  public:
    struct GoesBack {
        void operator()(std::vector<T>* list) const { Lists().Release(list); }
    };
    using List = std::unique_ptr<std::vector<T>, GoesBack>;

    static List Acquire() { return List(Lists().Acquire()); }

  private:
    class Pool : public ObjectPool<std::vector<T>> {
        void OnReleased(std::vector<T>& list) override {
            list.clear();
            // One large use must not pin its memory.
            if (list.capacity() <= MaxCapacity) return;
            std::vector<T>().swap(list);
            list.reserve(MaxCapacity);
        }
    };
    static constexpr size_t MaxCapacity = 256;

    static Pool& Lists() {
        static Pool lists;
        return lists;
    }
};

}
