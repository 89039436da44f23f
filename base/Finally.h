// Does something when the block ends, also when an error leaves it:
//
//     host::Files::SetDataFolder(folder);
//     const Finally putBack([&] { host::Files::SetDataFolder(before); });
//
// What a drawing context is told for the rest of a block has words of its own, in
// base/teskel/ui/draw/Pushed.h.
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
