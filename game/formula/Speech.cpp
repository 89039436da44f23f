// What scripts say: talks, the newspaper and event windows.
#include "base/java/lang/JInteger.h"
#include "framework/ui/VfDataPack.h"
#include "game/R.h"
#include "game/S.h"
#include "game/Wording.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventMessageData.h"
#include "game/data/story/TalkData.h"
#include "game/formula/Call.h"

namespace tarnwick::formula {

using form::Wording;
using ui::AppData;

namespace {

// The texts that follow the record in the call, or else those of the run.
String TextsOf(const Call& call) {
    String texts = u"";
    // Value 0 is the record, so the texts start at 1 and are joined by tabs: 12, a, b gives a,
    // tab, b.
    for (int32_t i = 1; i < call.values.Length(); i++)
        texts = (i == 1 ? texts : texts + u"\t") + Wording::Replace(call.values[i].ToString(), call.Text());
    return texts.IsNullOrEmpty() && call.args ? call.Text() : texts;
}

// It is only for the next talk. Null if none was set.
Array<int32_t> TakeTalkMode() {
    constexpr int32_t kSmoke = 2;
    const String mode = S::strTalkMode();
    if (mode.IsNullOrEmpty()) return nullptr;
    // Cleared as soon as it is read, or each later talk would use the mode again.
    S::SetStrTalkMode(u"");
    std::vector<int32_t> numbers;
    for (const String& part : mode.Split(u','))
        numbers.push_back(java::lang::JInteger::ParseInt(part));
    // Only the first number decides on the sound: 2,5 plays it, 5,2 doesn't.
    if (numbers.front() == kSmoke) AppData::PlaySe(R::Sound::PUFF);
    return AppData::IntegerVectorToIntAry(numbers);
}

}  // namespace

void Talk(const Call& call) {
    const data::TalkData& talk = data::TalkData::Get(call[0]);
    if (CustomArgs* run = call.args) {
        // The run's own character is the speaker unless the talk names another, who then replaces
        // it below. GiverOf later takes LastCharacter as the giver of a gift.
        if (run->Character != -1) S::SetTalkChara(run->LastCharacter = run->Character);
        const auto speaker = talk.GetChara();
        if (speaker && speaker->Get<data::Character>())
            run->LastCharacter = speaker->Get<data::Character>()->id_;
    }
    const String texts = call.args ? TextsOf(call) : String(u"");
    Screens().Talk(talk, texts, TakeTalkMode());
}

void SetTalkMode(const Call& call) {
    String mode = call.values[0].ToString();
    // The commas are what TakeTalkMode splits at: the values 2 and 5 are kept as 2,5 until the
    // next talk.
    for (int32_t i = 1; i < call.values.Length(); i++)
        mode = mode + u"," + call.values[i].ToString();
    S::SetStrTalkMode(mode);
}

void ShowNews(const Call& call) {
    Screens().TellNewspaper(call[0], call.Text());
}

void ShowEventMessage(const Call& call) {
    Screens().TellEvent(data::EventMessageData::Get(call[0]), TextsOf(call));
}

}  // namespace tarnwick::formula
