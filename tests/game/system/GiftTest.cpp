// Gifts from outside, from the device's notice to the airport's money.
#include <gmock/gmock.h>

#include "framework/script/ScriptEngine.h"
#include "game/form/GameFormBase.h"
#include "game/form/engine/NoticeFormEngine.h"
#include "game/formula/CustomFormula.h"
#include "game/system/VeltoService.h"
#include "host/Log.h"
#include "host/device/Device.h"
#include "tests/game/GameFixture.h"

namespace tarnwick::system {
namespace {

using formula::CustomFormula;
using velto::framework::script::ScriptEngine;
using velto::framework::system::Gift;

// Notes what scripts call, while it lives.
struct Calls : velto::framework::formula::FormulaBaseT<Calls, velto::framework::formula::FormulaArgs> {
    // Scripts know a single formula engine, so this one takes its place, and the destructor hands
    // it back to the game's own. Otherwise, later scripts would call an object that is gone.
    Calls() { ScriptEngine::SetFormulaEngine(*this); }
    ~Calls() override { ScriptEngine::SetFormulaEngine(CustomFormula::instance()); }
    void CallProperty(int32_t id, velto::framework::formula::FormulaValues value,
                      velto::framework::formula::FormulaArgs*) override {
        // Keeps only the first value, which is enough for the properties used here.
        made.emplace_back(id, value[0].ToInt());
    }
    std::vector<std::pair<int32_t, int32_t>> made;
};

class GiftTest : public GameFixture {
protected:
    static size_t Waiting() { return VeltoService::GetInstance().gifts_.size(); }
    // It takes two Returns to get past one gift.
    void Take() {
        Play("key Return");
        Play("key Return");
    }
};

TEST_F(GiftTest, EachIsCreditedOnce) {
    const int64_t before = S::Money();
    const int32_t screens = forms().GetFormsNum();
    VeltoService::AddGift(Gift::Creators::Compensation, u"gold_500");
    // One call may bring several gifts. Together with the first there are four, yet they add just
    // one form, because they are shown one after another.
    VeltoService::AddGift(Gift::Creators::Push, {u"gold_-9", u"medal_3", u"gold_20"});
    Frames(10);
    EXPECT_EQ(forms().GetFormsNum(), screens + 1);

    // Saved while it is shown, it is still to come.
    SaveAndLoad();
    // The gift on the screen stays in the queue until it is taken. That is why the saved game
    // still holds all four, and no money has been paid.
    EXPECT_EQ(Waiting(), 4u);
    EXPECT_EQ(S::Money(), before);

    Take();
    EXPECT_EQ(S::Money(), before + 500);
    // The three others each want their own turn, but only gold_20 changes the money: 500 + 20 =
    // 520. The negative amount takes nothing away.
    for (int32_t i = 0; i < 3; i++)
        Take();
    EXPECT_EQ(forms().GetFormsNum(), screens);
    EXPECT_EQ(S::Money(), before + 520);

    // The automatic save must be complete before it is loaded. It has to hold the empty queue
    // together with the money, or a gift would be paid twice or lost.
    Until([] { return !saves().IsAutoSaving(); }, INT32_MAX);
    ui::AppData::LoadGame(kAutoSlot);
    EXPECT_EQ(Waiting(), 0u);
    EXPECT_EQ(S::Money(), before + 520);
}

TEST_F(GiftTest, AScriptMayOnlyGiveWhatExists) {
    const tarnwick::form::engine::NoticeFormEngine notice;
    // The first word names the property, and the others are its arguments.
    const auto allowed = [&](std::initializer_list<int32_t> words) {
        return notice.IsReward(Array<int32_t>::Of(words));
    };
    EXPECT_TRUE(allowed({CustomFormula::MONEY, 300}));
    EXPECT_TRUE(allowed({CustomFormula::ITEM, 1, 5}));
    EXPECT_TRUE(allowed({CustomFormula::GIFT, 1000 + data::ChipModel::ID_CAFE, 1, -1}));
    // Refused are properties that are no reward, missing or surplus arguments, unknown numbers,
    // and amounts that are negative or far too large.
    const std::initializer_list<int32_t> refused[] = {
        {CustomFormula::SPECIAL, 1},       {CustomFormula::EVENT, 100},
        {CustomFormula::FLAG_ON, 1},       {CustomFormula::MONEY},
        {CustomFormula::MONEY, -5},        {CustomFormula::MONEY, 5, 99},
        {CustomFormula::ITEM, 999},        {CustomFormula::ITEM, -1},
        {CustomFormula::ITEM, 2000},       {CustomFormula::ITEM, 1, 1 << 30},
        {CustomFormula::GIFT, 1, 1, 9999}, {CustomFormula::GIFT, 1, 1, 0, 0},
        {CustomFormula::AIRPLANE, 999},    {-1, 1},
    };
    for (const auto& words : refused)
        EXPECT_FALSE(allowed(words)) << testing::PrintToString(std::vector(words));
}

TEST_F(GiftTest, WhatComesWithANoticeWaitsForThePlayScreen) {
    struct Phone : host::Device {
        std::optional<std::vector<std::string>> NotificationData() override { return data; }
        // Emptied once the game has taken it, so that a notice brings its gifts a single time.
        void RemoveNotificationData() override { data.clear(); }
        // Only two of these have an effect: medal_12 becomes a gift, and evt_1_300 calls the
        // property MONEY with 300. The others must leave no trace.
        std::vector<std::string> data{"medal_12", "evt_6_1", "evt_1_300", "evt_1__", "ad"};
    } phone;
    host::Device::Install(&phone);
    // Declared after phone and so run before its end: the game never holds a device that is gone.
    const Finally uninstall([] { host::Device::Install(nullptr); });
    host::SetLogSink([](std::string_view) {});
    const Calls calls;
    Frames(5);
    // The notice is already there, but without a play screen nothing is taken from it.
    EXPECT_EQ(Waiting(), 0u);

    // No game runs, because its scripts would be noted, too.
    const auto screen = New<tarnwick::form::GameFormBase>();
    forms().Push(screen);
    Frames(10);
    EXPECT_THAT(calls.made, testing::ElementsAre(std::pair(CustomFormula::MONEY, 300)));
    EXPECT_THAT(VeltoService::GetInstance().gifts_,
                testing::ElementsAre(Gift{Gift::Creators::Push, u"medal_12"}));
    Take();
    EXPECT_TRUE(screen->IsTop());
    EXPECT_EQ(Waiting(), 0u);
}

}  // namespace
}  // namespace tarnwick::system
