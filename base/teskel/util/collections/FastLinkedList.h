// A linked list that recycles its nodes, so that the route search can fill and empty its queue in every frame
// without allocating. Nodes belong to the list: one that was removed is handed out again by a later add, and
// keeps its value until then.
#pragma once

#include <deque>
#include <vector>

#include "base/Ref.h"

namespace tarnwick::velto::teskel::util {

template <class T>
struct FastLinkedListNode {
    T Value{};
    FastLinkedListNode* Next = nullptr;
    FastLinkedListNode* Previous = nullptr;
};

template <class T>
class FastLinkedList {
public:
    using Node = FastLinkedListNode<T>;

    FastLinkedList() = default;
    FastLinkedList(const FastLinkedList&) = delete;
    FastLinkedList& operator=(const FastLinkedList&) = delete;

    Node* First = nullptr;
    Node* Last = nullptr;
    int32_t Count() const { return count_; }

    Node* AddFirst(T value) { return Link(std::move(value), nullptr, First); }
    Node* AddLast(T value) { return Link(std::move(value), Last, nullptr); }
    // Without a node: at the end.
    Node* AddAfter(Node* node, T value) {
        return node && count_ > 0 ? Link(std::move(value), node, node->Next) : AddLast(std::move(value));
    }
    // Without a node: at the front.
    Node* AddBefore(Node* node, T value) {
        return node && count_ > 0 ? Link(std::move(value), node->Previous, node) : AddFirst(std::move(value));
    }

    void Remove(Node* node) {
        if (!node) return;
        (node->Previous ? node->Previous->Next : First) = node->Next;
        (node->Next ? node->Next->Previous : Last) = node->Previous;
        free_.push_back(node);
        count_--;
    }
    void RemoveFirst() { Remove(First); }
    void RemoveLast() { Remove(Last); }
    void Clear() {
        free_.clear();
        used_ = 0;
        count_ = 0;
        First = Last = nullptr;
    }

    Node* Find(const T& value) const { return Search(First, &Node::Next, value); }
    Node* FindLast(const T& value) const { return Search(Last, &Node::Previous, value); }

private:
    static Node* Search(Node* node, Node* Node::*next, const T& value) {
        while (node && !Equal(node->Value, value))
            node = node->*next;
        return node;
    }
    Node* Link(T value, Node* previous, Node* next) {
        Node* node = Take();
        *node = {std::move(value), next, previous};
        (previous ? previous->Next : First) = node;
        (next ? next->Previous : Last) = node;
        count_++;
        return node;
    }
    Node* Take() {
        if (!free_.empty()) {
            Node* node = free_.back();
            free_.pop_back();
            return node;
        }
        if (used_ == nodes_.size()) nodes_.emplace_back();
        return &nodes_[used_++];
    }

    std::deque<Node> nodes_;  // which never moves them
    size_t used_ = 0;         // how many were handed out since the last Clear
    std::vector<Node*> free_;
    int32_t count_ = 0;
};

}  // namespace tarnwick::velto::teskel::util
