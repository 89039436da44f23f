// Does something when the block ends, also when an error leaves it. For what was pushed and must be popped:
//
//     g.PushFont(12);
//     const Finally popFont([&] { g.PopFont(); });
#pragma once

#include <utility>

namespace tarnwick {

template <class Action>
class Finally {
public:
    explicit Finally(Action action) : action_(std::move(action)) {}
    ~Finally() { action_(); }
    Finally(const Finally&) = delete;
    Finally& operator=(const Finally&) = delete;

private:
    Action action_;
};

}  // namespace tarnwick
