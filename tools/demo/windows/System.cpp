/*
 * Opens the menus, messages, settings and support screens, with sample content where a window
 * needs some. Small lambdas prepare the windows that need data, and the list pairs them with
 * names, keys and waiting times; the others go through Plain. Several scenes share one opener and
 * differ just in the keys pressed afterwards.
 */
#include "base/java/lang/JThread.h"
#include "framework/form/engine/VfSpFormEngine.h"
#include "framework/system/form/HttpForm.h"
#include "game/S.h"
#include "game/data/story/EventMessageData.h"
#include "game/data/story/NewsData.h"
#include "game/data/story/TalkData.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {

using velto::framework::form::engine::VfSpFormEngine;
using velto::framework::system::form::HttpForm;

Scenes SystemScenes() {
    const auto ask = [] { Open(SubForm::MakeDialog(SubForm::LT(u"セーブに失敗しました"))); };
    // The names can be put in after opening, because Open hands back the window and its fields
    // count until the next frame.
    const auto found = [] {
        Open(SubForm::TYPE_NEWGAME).textAry_ = Array<String>::Of({u"Tarn", u"Tarnwick", u"TWK"});
    };
    // This and the next two take the first entry of their data, so none of the three tables may be
    // empty.
    const auto talk = [] { Open(SubForm::MakeTalkForm(*data::TalkData::data().begin(), u"Tarnwick")); };
    const auto event = [] { Open(SubForm::MakeEvent(*data::EventMessageData::data().begin(), u"Tarnwick")); };
    const auto news = [] { Open(SubForm::MakeNews((*data::NewsData::data().begin()).id_, u"Tarnwick")); };
    // The sale time is set before the sale is made, and both before the flyer opens, so that it
    // has a sale to show.
    const auto flyer = [] {
        S::SetSpecialsaleTime(AppData::GetGameTime(3, 9, 0));
        AppData::GetInstance().MakeSpecialSale();
        Open(SubForm::TYPE_FLYER);
    };
    const auto support = [] { VfSpFormEngine::Show(); };
    // The exception is wrapped without being thrown, so the error screen appears with no real
    // failure.
    const auto report = [] { VfSpFormEngine::Show(std::make_exception_ptr(IndexOutOfRangeException())); };
    // The work just sleeps for five seconds, which keeps the form waiting while the picture is
    // taken 10 frames after opening.
    const auto wait = [] {
        AppData::Push(New<HttpForm>([](auto&, auto&) { java::lang::JThread::Sleep(5000); }));
    };
    return {
        {"main-menu", Plain(SubForm::TYPE_MAIN_MENU)},
        {"main-menu-system", Plain(SubForm::TYPE_MAIN_MENU), "Up Return"},
        {"command-menu", Plain(SubForm::TYPE_COMMAND_MENU)},
        {"save-menu", Plain(SubForm::TYPE_SAVE_MENU)},
        {"dialog", ask},
        {"message-talk", talk, "", 120},
        {"message-event", event, "", 120},
        {"message-news", news, "", 120},
        {"message-flyer", flyer, "", 120},
        {"message-wait", [] { Open(SubForm::TYPE_WAIT).value1_ = 100; }},
        {"message-warm-up", Plain(SubForm::TYPE_METHOD_LOADER)},
        {"settings", Plain(SubForm::TYPE_CONFIG)},
        {"settings-2", Plain(SubForm::TYPE_CONFIG), "Up"},
        {"manual", Plain(SubForm::TYPE_MANUAL)},
        {"manual-last", Plain(SubForm::TYPE_MANUAL), "Left"},
        {"save", Plain(SubForm::TYPE_SAVE)},
        {"new-game", found},
        {"screen-support", support},
        {"screen-support-question", support, "Return"},
        {"screen-support-sending", support, "Return +10 Return", 1},
        {"screen-support-error", report},
        {"screen-network-wait", wait, "", 10},
    };
}

}  // namespace tarnwick::demo::windows
