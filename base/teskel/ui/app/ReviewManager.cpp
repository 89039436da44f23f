/*
 * Moves a stored state from none over start and show to finish, and pushes the form that asks.
 * Start arms it, Update counts calls until the wait is over, and ChangeState writes each step to
 * the preferences at once.
 */
#include "base/teskel/ui/app/ReviewManager.h"

#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/form/optional/ReviewForm.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/surface/SurfaceBase.h"
#include "base/teskel/ui/input/Canvas.h"

namespace tarnwick::velto::teskel::ui {

using io::PlayerPrefs;

void ReviewManager::Initialize() {
    state_ = PlayerPrefs::GetInt(PREF_STATE, STATE_NONE);
    frame_ = PlayerPrefs::GetInt(PREF_FRAME);
    initialized_ = true;
}

void ReviewManager::InitializeOnce() {
    if (!initialized_) Initialize();
}

void ReviewManager::Start(int32_t wait) {
    InitializeOnce();
    if (state_ != STATE_NONE) return;
    wait_ = wait;
    ChangeState(STATE_START, 0);
    if (wait != kAtOnce) return;
    Show();
    // Comes after Show: if that throws, STATE_START stays stored and a later Update tries again.
    ChangeState(STATE_FINISH, 0);
}

bool ReviewManager::Update() {
    InitializeOnce();
    // With a wait of 3 the third call asks, with 0 the first. Counting alone saves nothing.
    if (state_ == STATE_START && ++frame_ >= wait_) ChangeState(STATE_SHOW, 0);
    // STATE_SHOW lasts until someone reports the finish, so shown_ prevents a second form in this
    // run. After a restart the question comes again.
    if (state_ != STATE_SHOW || shown_) return false;
    Show();
    return true;
}

void ReviewManager::Reset() {
    InitializeOnce();
    shown_ = false;
    ChangeState(STATE_NONE, 0);
}

bool ReviewManager::IsFinish() {
    InitializeOnce();
    return state_ == STATE_FINISH;
}

void ReviewManager::ChangeState(int32_t state, int32_t frame) {
    state_ = state;
    frame_ = frame;
    Save();
}

void ReviewManager::Save() {
    PlayerPrefs::SetInt(PREF_STATE, state_);
    PlayerPrefs::SetInt(PREF_FRAME, frame_);
    PlayerPrefs::Save();
}

void ReviewManager::Show() {
    constexpr int32_t kTouchKind = 2;
    const auto surfaces = Canvas::GetInstance().Surfaces();
    form::FormManagerBase* forms = form::FormManagerBase::GetInstance();
    if (surfaces.empty() || !forms) throw InvalidOperationException(u"there is no screen to ask on");

    const auto prompt =
        New<form::ReviewForm>(surfaces[0]->GetGameWidth(), surfaces[0]->GetGameHeight(), kTouchKind);
    if (wait_ >= 0) prompt->fadeFrame_ = 0;
    forms->Push(prompt);
    shown_ = true;
}

}  // namespace tarnwick::velto::teskel::ui
