// The one job that a form or its engine has running on a thread of its own, such as an upload. Its result
// reaches the owner in a later update, on the UI thread. The job's mode says what the player sees meanwhile.
//
//     static const Id upload = ThreadController::Regist(Type(), true, false, true);
//     Thread = New<ThreadController>(*this);
//     Thread->Start(upload, {slot});
#pragma once

#include <atomic>
#include <exception>
#include <optional>

#include "base/TypeInfo.h"
#include "base/teskel/ui/app/Id.h"

namespace tarnwick::velto::framework::form {

class ThreadInterface {
public:
    using Id = teskel::ui::Id;
    using ThreadArgs = std::vector<Value>;

    virtual ~ThreadInterface() = default;

    virtual Value OnThreadExecute(const Id& mode, const ThreadArgs& args) = 0;  // on the job's thread
    virtual void OnThreadSuccess(const Id& mode, const ThreadArgs& args, const Value& result) = 0;
    // False leaves it to the controller to tell the player.
    virtual bool OnThreadFailure(const Id& mode, const ThreadArgs& args, const std::exception_ptr& error) = 0;
};

class ThreadController : public Object {
    using Id = teskel::ui::Id;

public:
    enum class States : int32_t { None, Running, Succeed, Failed };

    struct ModeSetting {
        Id Mode;
        bool Draw = false;          // a mark turns over the owner
        bool Background = false;    // the owner goes on, and a failure is only logged
        bool Interruption = false;  // the right soft key offers to go back
    };

    // The next mode of a class: each numbers its own from 0.
    static Id Regist(const TypeInfo& owner, bool draw, bool background, bool interruption);
    static std::optional<ModeSetting> GetSetting(const Id& mode);

    // The owner holds the controller, and a running job holds the owner.
    template <class Owner>
    explicit ThreadController(Owner& owner) : threadInterface_(owner), owner_(owner) {}

    void Start(const Id& mode, ThreadInterface::ThreadArgs args = {});  // while none is running
    bool Update();  // delivers a result; whether the owner may be updated now
    void DefaultFailure(const Id& mode, const std::exception_ptr& error) const;

    Id Mode;  // of the job that runs or ran last
    std::optional<ModeSetting> Setting() const { return GetSetting(Mode); }
    States State() const { return state_; }
    void SetState(States state) { state_ = state; }
    bool IsRunningWith(bool ModeSetting::*flag) const;  // a mode that nobody registered has no flag

private:
    void Run();

    ThreadInterface& threadInterface_;
    Object& owner_;
    ThreadInterface::ThreadArgs threadArgs_;
    Value threadResult_;
    std::exception_ptr threadError_;
    int64_t jobs_ = 0;                          // started until now
    std::atomic<States> state_ = States::None;  // hands result and error over
};

}  // namespace tarnwick::velto::framework::form
