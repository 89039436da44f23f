/*
 * Puts the news of the game on the screen, as the one implementation of the Announcements
 * interface that Announcer() hands out. News goes out as a SubForm window that Open or ShowUnasked
 * pushes, with its fields filled according to its type, or as a short popup message. Questions go
 * through Ask, which reports the answer to a callback later, so the caller must not expect it on
 * return. The rest reads or steers the play screen, which MakeGameScreens has to create first.
 */
#include "game/form/Announcer.h"

#include "base/teskel/form/UnaskedForms.h"
#include "framework/form/FormManager.h"
#include "game/Macro.h"
#include "game/component/PopupMessage.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/TourData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventMessageData.h"
#include "game/data/story/QuestData.h"
#include "game/data/story/TalkData.h"
#include "game/form/BootForm.h"
#include "game/form/ChartForm.h"
#include "game/form/GameForm.h"
#include "game/form/SubForm.h"
#include "game/form/TitleForm.h"
#include "game/game/Human.h"
#include "game/ui/AppData.h"
#include "game/ui/DataPack.h"

namespace tarnwick::form {

using component::PopupMessage;
using data::Character;
using game::Human;
using ui::AppData;
using ui::DataPack;
using velto::framework::form::FormManager;
using velto::framework::form::VfFormBase;
using velto::teskel::form::UnaskedForms;
using Ints = Array<int32_t>;

// Shows a window that the player didn't ask for. It is entered in UnaskedForms before it is
// pushed, so it is already known there when the form stack gets it.
void ShowUnasked(const Ref<SubForm>& window) {
    UnaskedForms::Add(*window);
    AppData::Push(window);
}

namespace {

// The window starts in the next step, so the caller can still fill it.
SubForm& Open(const SubForm::Id& type) {
    // The reference returned stays valid after this pointer is gone because the window was handed
    // to ShowUnasked. It is meant for filling fields at once, not for keeping.
    const auto window = New<SubForm>(type);
    ShowUnasked(window);
    return *window;
}

void Ask(const Ref<SubForm>& question, Announcements::Answer onAnswer) {
    UnaskedForms::Add(*question);
    // The question opens on top of the current form, which has to be a VfFormBase. The callback
    // holds its own copy of onAnswer, as it runs after Ask has returned. Any result other than
    // kYes counts as a no.
    Cast<VfFormBase>(FormManager::Top())->Push(question, [=](VfFormBase& closed) {
        onAnswer(closed.result_ == SubForm::kYes);
    });
}

// Needs frmGame_, which MakeGameScreens sets. Methods that use it must not be called while only
// the front screens exist.
GameForm& PlayScreen() {
    return *AppData::GetInstance().frmGame_;
}

class OnScreen : public Announcements {
    // ---- Customers

    void TellNewCustomer(int32_t charaId) override {
        Open(SubForm::TYPE_NEW_CUSTOMER).list1_ = Ints::Of({charaId});
    }
    void TellFirstVisit(Human& customer) override {
        Open(SubForm::TYPE_CUSTOMER_COMING).human_ = RefTo(&customer);
    }
    void TellGuestArrived(Human& invited) override {
        Open(SubForm::TYPE_INVITE_COMING).human_ = RefTo(&invited);
    }
    // Uses the same window type as a first visit. The airline and the list of characters are what
    // this case adds to it.
    void TellPassengers(Human& plane, const Ints& charaIds) override {
        SubForm& window = Open(SubForm::TYPE_CUSTOMER_COMING);
        window.human_ = RefTo(&plane);
        window.airline_ = plane.airlineCompany_;
        window.list1_ = charaIds;
    }
    void TellMoreFans(Character& customer, int32_t fans, int32_t money) override {
        // Repeat visits get a popup and no window, so they don't interrupt play. The fans and the
        // money go along as its two numbers, in this order.
        AppData::GetInstance().popup_->Add(PopupMessage::ID_REPEATER, u"", DataPack::Make(customer), nullptr,
                                           Ints::Of({fans, money}));
    }

    // ---- Aircraft and airlines

    void AskToLand(const Ref<Human>& plane, data::AirlineData* airline, Answer onAnswer) override {
        // Filled before it is handed to Ask, unlike the windows from Open, since Ask both shows
        // the question and ties the answer to it.
        const auto question = New<SubForm>(SubForm::TYPE_LANDING_DIALOG);
        question->human_ = plane;
        question->airline_ = airline;
        Ask(question, std::move(onAnswer));
    }
    void TellNewAirline(data::AirlineData& airline) override {
        Open(SubForm::TYPE_NEW_AIRLINE).airline_ = &airline;
    }
    void TellDelivery(const Ref<game::Airplane>& plane) override {
        Open(SubForm::TYPE_PLANE_GET).airplane_ = plane;
    }
    void TellImprovement(data::AirplaneData& model, int32_t improvement) override {
        SubForm& window = Open(SubForm::TYPE_PLANE_IMPROVE_FINISH);
        window.planeData_ = &model;
        window.arg1_ = improvement;
    }
    void LetChoosePaint(data::AirplaneData& model) override {
        SubForm& window = Open(SubForm::TYPE_AIRPLANE_COLOR_SELECT);
        window.planeData_ = &model;
        window.chara_ = &data::Character::Get(data::Character::ID_PUMPKIN);  // Pumpkin will deliver it
    }

    // ---- Tours

    void TellTourResult(const Ref<game::Airplane>& plane) override {
        Open(SubForm::TYPE_TOURISM_RESULT).airplane_ = plane;
    }
    void TellRequestedTourLeft(data::QuestData& quest, const Ref<game::Airplane>& plane) override {
        SubForm& window = Open(SubForm::TYPE_TOUR_AIRPLANE_BONUS);
        // The window gets both the request and its tour, so quest has to be one that has a tour.
        // The result window below needs the same.
        window.quest_ = &quest;
        window.tour_ = &quest.Tour();
        window.airplane_ = plane;
    }
    void TellRequestedTourResult(data::QuestData& quest, Human& member) override {
        SubForm& window = Open(SubForm::TYPE_TOUR_RESULT);
        window.quest_ = &quest;
        window.tour_ = &quest.Tour();
        window.human_ = RefTo(&member);
    }

    // ---- Facilities and goods

    void TellNewFacility(data::ChipModel& model, int32_t count) override {
        // Both overloads open the same type of window. The model or the area is set, never both,
        // and data_ carries the same record, for a model together with its count.
        SubForm& window = Open(SubForm::TYPE_NEW_BUILD);
        window.chipModel_ = &model;
        window.data_ = DataPack::Make(model, count);
    }
    void TellNewFacility(data::ChipArea& area) override {
        SubForm& window = Open(SubForm::TYPE_NEW_BUILD);
        window.chipArea_ = &area;
        window.data_ = DataPack::Make(area);
    }
    void TellGoodsReady(const Ref<map::Building>& facility) override {
        Open(SubForm::TYPE_GOODS_SETTING_FINISH).building_ = facility;
    }
    void TellNewGoods(data::GoodsData& goods) override { Open(SubForm::TYPE_NEW_GOODS).goods_ = &goods; }
    void TellBetterGoods(const data::GoodsData& goods) override {
        // The popup stays for this many frames. Add returns the message, so its time can still be
        // set after it is added.
        constexpr int32_t kShownFrames = 60;
        // The tab below parts the icon for <0>, inside the picture tag, from the name for <1>.
        const String text = Macro::LT(u"<pic=dish,<0>><co=60,100,200><1></co>がﾚﾍﾞﾙｱｯﾌﾟ!!",
                                      String::Of(goods.icon_) + u"\t" + goods.name_);
        const auto speaker = DataPack::Make(Character::Get(Character::ID_TAVISA));
        AppData::GetInstance()
            .popup_->Add(PopupMessage::ID_DISHUP, text, speaker, nullptr, Ints::Of({goods.id_}))
            ->ShowTime = kShownFrames;
    }
    void AskForSecurityCheck() override {
        // The name comes from the facility's own record, so the message follows the table. It is
        // filed under a key of its own, apart from other lasting messages.
        const String& name = data::ChipModel::Get(data::ChipModel::ID_SECURITY_CHECK).name_;
        data::KeepTelling(PopupMessage::KEY_SECURITY_CHECK,
                          Macro::LT(u"<co=60,100,200><0></co>が必要です", name));
    }
    void TellOnSale(data::ItemData& item) override { Open(SubForm::TYPE_NEW_SALE).item_ = &item; }
    void OpenSpecialShop() override { Open(SubForm::TYPE_SPECIAL_SHOP); }

    // ---- Parts and the laboratories

    void TellNewParts(const Ref<game::Parts>& parts) override {
        Open(SubForm::TYPE_NEW_PARTS).parts_ = parts;
    }
    void TellAnalyzed(data::ItemData& item) override { Open(SubForm::TYPE_ANALYZE_FINISH).item_ = &item; }
    void TellUpgraded(const Ref<game::Parts>& parts) override {
        Open(SubForm::TYPE_UPGRADE_PARTS_FINISH).parts_ = parts;
    }

    // ---- Requests, presents and fairs

    void TellNewRequest(data::QuestData& quest) override {
        SubForm& window = Open(SubForm::TYPE_NEW_QUEST);
        window.quest_ = &quest;
        // The window gets the request twice, as a record and as a list with its single id.
        window.list1_ = Ints::Of({quest.id_});
    }
    void TellReward(data::QuestData& quest, Character* giver) override {
        SubForm& window = Open(SubForm::TYPE_QUEST_ACHIEVE);
        window.quest_ = &quest;
        window.chara_ = giver;
        // The item is made from the request when the window opens. GetRewardText asks the same
        // method, so the name in the text and the reward shown have one source.
        window.data_ = quest.GetRewardItem();
    }
    // Either giver or tour may be left out by the caller, as both are passed on as pointers
    // without being used here.
    void TellGift(const Ref<DataPack>& gift, Character* giver, data::TourData* tour) override {
        SubForm& window = Open(SubForm::TYPE_GIFT);
        window.data_ = gift;
        window.chara_ = giver;
        window.tour_ = tour;
    }
    void TellFairResult() override { Open(SubForm::TYPE_FAIR_RESULT); }

    // ---- The story

    void Talk(const data::TalkData& talk, const String& texts, const Ints& mode) override {
        const Ref<SubForm> window = SubForm::MakeTalkForm(talk, texts);
        // The first number is the mode and the rest are its list: {3, 7, 9} gives mode_ 3 and
        // list1_ {7, 9}, and {3} gives an empty list. Without numbers the window stays as
        // MakeTalkForm made it.
        if (!mode.IsNullOrEmpty()) {
            window->mode_ = mode[0];
            window->list1_ = Ints::Of({mode.begin() + 1, mode.end()});
        }
        ShowUnasked(window);
    }
    void TellEvent(const data::EventMessageData& message, const String& texts) override {
        ShowUnasked(SubForm::MakeEvent(message, texts));
    }
    void TellNewspaper(int32_t newsId, const String& texts) override {
        const Ref<SubForm> paper = SubForm::MakeNews(newsId, texts);
        // Set before the window is shown, so the paper has this mode from the start.
        paper->mode_ = SubForm::kUnannounced;
        ShowUnasked(paper);
    }
    void TellWorldNews(data::GameEventData& event) override {
        Open(SubForm::TYPE_TV_NEWS).gameEvent_ = &event;
    }
    void TellDayReport() override { Open(SubForm::TYPE_REPORT); }
    void TellRanking() override { Open(SubForm::TYPE_RANKING); }
    void TellFinalScore() override { Open(SubForm::TYPE_CLEARPOINT); }
    void ShowEnding() override { Open(SubForm::TYPE_ENDING); }
    // The number of medals in the offer comes from REVIEW_MEDALS, so the text follows that
    // constant. The answer comes back through Ask, and what follows from a yes is up to the
    // caller.
    void AskForReview(Answer onAnswer) override {
        const String offer =
            SubForm::LT(u"レビューしますか？\n今ならメダル<0>枚Get!!", AppData::REVIEW_MEDALS);
        Ask(SubForm::MakeDialog(offer, SubForm::LT(u"はい\tいいえ")), std::move(onAnswer));
    }

    // ---- The play screen

    bool IsPlayScreenActive() override { return PlayScreen().IsActive(); }
    bool IsPlayScreenOnTop() override { return AppData::IsTopForm(PlayScreen()); }
    // Idle needs both: the screen is in its main state and no other form lies over it. A window on
    // top is enough to make this false.
    bool IsPlayScreenIdle() override { return PlayScreen().IsMainState() && IsPlayScreenOnTop(); }
    Ref<Human> FocusedAgent() override { return PlayScreen().focus_; }
    void Focus(const Ref<Human>& agent) override { PlayScreen().focus_ = agent; }
    bool IsFollowed(const Human& plane) override { return PlayScreen().followPlane_.Get() == &plane; }
    void LetGo(const Human& agent) override {
        GameForm& screen = PlayScreen();
        // Called for an agent that may not be the one held. If another is held, or none, neither
        // the grip nor the state of the screen changes.
        if (screen.catchHuman_.Get() != &agent) return;
        screen.catchHuman_ = nullptr;
        // These two states end by themselves.
        if (screen.state_ != screen.STATE_CATCH && screen.state_ != screen.STATE_EXTENTION)
            screen.ChangeState(screen.STATE_MAIN);
    }
    void IgnoreTouches(int32_t frames) override { PlayScreen().touchDisableWait_ = frames; }
    void ShowMorePopular(int32_t points) override { PlayScreen().AddPopularityEffect(points); }
    // The scroll position is static and belongs to GameFormBase, so this works without a play
    // screen, unlike the methods around it.
    void ShowTour(int32_t index) override { GameFormBase::tourViewScroll_ = index; }
    void LetExtendLand(int32_t lines) override { PlayScreen().ExtentionMode(lines); }
    void CloseMenus() override {
        FormManager& forms = FormManager::GetInstance();
        // Runs from the top of the stack down. Popping a form shifts those above it, which have
        // been seen already, while the lower indexes still to come keep their meaning.
        for (int32_t index = forms.GetFormsNum() - 1; index >= 0; index--) {
            const Ref<SubForm> window = As<SubForm>(forms.GetForm(index));
            // Forms that aren't a SubForm give null here and stay open, as do windows that aren't
            // dialogs or aren't menus. News and the main screens are thus left alone unless they
            // count as menus.
            if (window && window->FormStyle == SubForm::FormStyles::Dialog && window->IsMenu())
                forms.Pop(window);
        }
    }

    // ---- The screens themselves

    Ref<VfFormBase> MakeFrontScreens(AppData& app) override {
        // Both screens are made, but only the boot screen is returned. The title is kept in app
        // for later.
        app.frmBoot_ = New<BootForm>();
        app.frmTitle_ = New<TitleForm>();
        return app.frmBoot_;
    }
    void MakeGameScreens(AppData& app) override {
        // From here on PlayScreen() has a form to return. Calling this again would replace both
        // screens with new ones.
        app.frmGame_ = New<GameForm>();
        app.frmChart_ = New<ChartForm>();
    }
};

}  // namespace

Announcements& Announcer() {
    // Made on the first call and kept until the program ends, so callers may hold the reference.
    // They see only the interface, because OnScreen is local to these lines.
    static OnScreen announcer;
    return announcer;
}

}  // namespace tarnwick::form
