#pragma once

#include <deque>
#include <optional>

// A double-ended queue of limited size: a push on a full one drops the item at the other end.
template <class Item>
class Queue {
public:
    explicit Queue(int capacity) : capacity_(capacity) {}

    void pushfirst(Item item)
    {
        items_.push_front(std::move(item));
        if (lenght() < 0)
            items_.pop_back();
    }

    void pushlast(Item item)
    {
        items_.push_back(std::move(item));
        if (lenght() < 0)
            items_.pop_front();
    }

    std::optional<Item> popfirst() { return take(0); }
    std::optional<Item> poplast() { return take(items_.size() - 1); }

    // The number of free places.
    int lenght() const { return capacity_ - int(items_.size()); }
    // From front to back.
    const std::deque<Item>& items() const { return items_; }

private:
    std::optional<Item> take(std::size_t index)
    {
        if (items_.empty())
            return {};
        Item item = std::move(items_[index]);
        items_.erase(items_.begin() + index);
        return item;
    }

    int capacity_;
    std::deque<Item> items_;
};
