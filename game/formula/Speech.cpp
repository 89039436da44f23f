// What scripts say: talks, the newspaper and event windows.
#include "base/java/lang/JInteger.h"
#include "framework/form/FormManager.h"
#include "framework/ui/VfDataPack.h"
#include "game/R.h"
#include "game/S.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventMessageData.h"
#include "game/data/story/TalkData.h"
#include "game/formula/Call.h"

namespace tarnwick::formula {

using form::SubForm;
using ui::AppData;

namespace {

// The texts behind the record, or else those of the run.
String TextsOf(const Call& call) {
    String texts = u"";
    for (int32_t i = 1; i < call.values.Length(); i++)
        texts = (i == 1 ? texts : texts + u"\t") + SubForm::Replace(call.values[i].ToString(), call.Text());
    return texts.IsNullOrEmpty() && call.args ? call.Text() : texts;
}

// It holds for one talk.
void ApplyTalkMode(SubForm& window) {
    constexpr int32_t kSmoke = 2;
    const String mode = S::strTalkMode();
    if (mode.IsNullOrEmpty()) return;
    S::SetStrTalkMode(u"");
    std::vector<int32_t> numbers;
    for (const String& part : mode.Split(u','))
        numbers.push_back(java::lang::JInteger::ParseInt(part));
    window.mode_ = numbers.front();
    window.list1_ = AppData::IntegerVectorToIntAry({numbers.begin() + 1, numbers.end()});
    if (window.mode_ == kSmoke) AppData::PlaySe(R::Sound::BREAK);
}

}  // namespace

void Talk(const Call& call) {
    const data::TalkData& talk = data::TalkData::Get(call[0]);
    if (CustomArgs* run = call.args) {
        if (run->Character != -1) S::SetTalkChara(run->LastCharacter = run->Character);
        const auto speaker = talk.GetChara();
        if (speaker && speaker->Get<data::Character>())
            run->LastCharacter = speaker->Get<data::Character>()->id_;
    }
    const Ref<SubForm> window = SubForm::MakeTalkForm(talk, call.args ? TextsOf(call) : String(u""));
    ApplyTalkMode(*window);
    AppData::Push(window);
}

void SetTalkMode(const Call& call) {
    String mode = call.values[0].ToString();
    for (int32_t i = 1; i < call.values.Length(); i++)
        mode = mode + u"," + call.values[i].ToString();
    S::SetStrTalkMode(mode);
}

// The announcement lies on the paper, so it is read first.
void ShowNews(const Call& call) {
    const Ref<SubForm> paper = SubForm::MakeNews(call[0], call.Text());
    AppData::Push(paper);
    velto::framework::form::FormManager::GetInstance().Push(
        paper, SubForm::MakeDialog(SubForm::LT(u"あおぞら新聞最新号\nが発行されました")), false);
}

void ShowEventMessage(const Call& call) {
    AppData::Push(SubForm::MakeEvent(data::EventMessageData::Get(call[0]), TextsOf(call)));
}

}  // namespace tarnwick::formula
