#pragma once

#include "lib/LMutex.h"
#include <cstdint>

// Reusable elements: an intrusive list of nodes and a pool that hands out the ones no longer needed.
// The guild and guild-war registries keep their models in them.

namespace LQuindle {

template <class T>
class LTDataNode {
public:
    LTDataNode()
        : data(new T)
    {
    }
    virtual ~LTDataNode() { delete data; }
    LTDataNode(const LTDataNode&) = delete;
    LTDataNode& operator=(const LTDataNode&) = delete;

    LTDataNode* previous = nullptr;
    LTDataNode* next = nullptr;
    T* const data;
};

// Owns its nodes only through RemoveAll.
template <class Node>
class LTList {
public:
    void AddToTail(Node* node)
    {
        if (!node)
            return;
        node->previous = tail;
        node->next = nullptr;
        (tail ? tail->next : head) = node;
        tail = node;
        ++count;
    }

    Node* PopFromHead() { return head ? Remove(head) : nullptr; }

    Node* Remove(Node* node)
    {
        (node->previous ? node->previous->next : head) = node->next;
        (node->next ? node->next->previous : tail) = node->previous;
        node->previous = node->next = nullptr;
        --count;
        return node;
    }

    void RemoveAll()
    {
        while (Node* node = PopFromHead())
            delete node;
    }

    std::int32_t count = 0;
    Node* head = nullptr;
    Node* tail = nullptr;
};

template <class T>
class LTDataPooler {
public:
    using Node = LTDataNode<T>;

    LTDataPooler() = default;
    virtual ~LTDataPooler() { free_.RemoveAll(); }
    LTDataPooler(const LTDataPooler&) = delete;
    LTDataPooler& operator=(const LTDataPooler&) = delete;

    // Never null: an empty pool makes a new node.
    Node* PopEmptyData()
    {
        LLocker locker(lock_);
        Node* node = free_.PopFromHead();
        return node ? node : new Node;
    }

    void PushEmptyData(Node* node)
    {
        LLocker locker(lock_);
        free_.AddToTail(node);
    }

private:
    LMutex lock_;
    LTList<Node> free_;
};

}
