#pragma once

#include "lib/LTDataPooler.h"
#include <map>

// Models by key, taken from a pool and given back to it. T has Init(), which empties it for the next use.
// The owner locks; the pool's own lock is always the innermost.
template <class Key, class T, class Compare>
class PooledRegistry {
public:
    using Node = LQuindle::LTDataNode<T>;

    PooledRegistry() = default;
    ~PooledRegistry() { inUse_.RemoveAll(); }
    PooledRegistry(const PooledRegistry&) = delete;
    PooledRegistry& operator=(const PooledRegistry&) = delete;

    void reserve(int count)
    {
        for (int i = 0; i < count; ++i)
            pool_.PushEmptyData(new Node);
    }

    T* find(const Key& key) const
    {
        const auto it = nodes_.find(key);
        return it == nodes_.end() ? nullptr : it->second->data;
    }

    // build(T&) fills the emptied model; when it refuses, nothing is registered.
    template <class Build>
    bool add(const Key& key, Build&& build)
    {
        if (nodes_.contains(key))
            return false;
        Node* node = pool_.PopEmptyData();
        node->data->Init();
        if (!build(*node->data)) {
            node->data->Init();
            pool_.PushEmptyData(node);
            return false;
        }
        inUse_.AddToTail(node);
        nodes_.emplace(key, node);
        return true;
    }

    bool release(const Key& key)
    {
        const auto it = nodes_.find(key);
        if (it == nodes_.end())
            return false;
        pool_.PushEmptyData(inUse_.Remove(it->second));
        nodes_.erase(it);
        return true;
    }

    // The first key in order that the test accepts, or null.
    template <class Test>
    const Key* findKey(Test&& test) const
    {
        for (const auto& [key, node] : nodes_)
            if (test(key))
                return &key;
        return nullptr;
    }

private:
    std::map<Key, Node*, Compare> nodes_;
    LQuindle::LTDataPooler<T> pool_;
    LQuindle::LTList<Node> inUse_;
};
