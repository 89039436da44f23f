// Every window of the game: menus, messages, notices, lists, shops, plans. A window is made with its type,
// given what it is about, and pushed; it closes itself, perhaps with a result for its opener.
//
//     const auto window = New<SubForm>(SubForm::TYPE_CUSTOMER_INFO);
//     window->chara_ = &customer;
//     AppData::Push(window);
//
// The class has the life cycle, and the fields by which an opener tells a window what it is about. What a
// type does, and what only it has to remember, is in a file of its own below windows/, which begins by saying
// what those fields mean to it; windows/Windows.def is the index.
#pragma once

#include <any>
#include <array>
#include <vector>

#include "base/teskel/type/Size.h"
#include "framework/form/ThreadController.h"
#include "game/form/MyFormBase.h"
#include "game/form/windows/Forward.h"

namespace tarnwick::form {

class SubForm : public MyFormBase, public velto::framework::form::ThreadInterface {
    using EventDialogComponent = velto::framework::component::EventDialogComponent;
    using Ints = Array<int32_t>;

public:
    using MyFormBase::Id;

#define WINDOW(TYPE, ...) static const Id TYPE;
#include "game/form/windows/Windows.def"

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override {
        return &Type();
    }

    explicit SubForm(const Id& type);
    ~SubForm() override;

    // Other classes also number their types from 0, so comparing the type isn't enough.
    static bool Is(const Ref<velto::teskel::form::FormBase>& form, const Id& type);
    bool IsMenu() const;
    void Close() {
        Pop();
    }
    void Close(int32_t result) {
        Pop(result);
    }
    // Closes this window and opens another in its place.
    void GiveWayTo(const Id& type);
    void GiveWayTo(const Ref<SubForm>& next);

    // ---- Messages, ready to be pushed (windows/messages/). The parts of `arg` fill "<0>", "<1>" …

    // The texts of the buttons are separated by tabs. The result is the number of the chosen one.
    static Ref<SubForm> MakeDialog(const String& text, const String& buttons = u"", int32_t select = 0);
    static Ref<SubForm> MakeTalk(int32_t charaId, const String& text, const String& arg = nullptr);
    static Ref<SubForm> MakeTalkForm(int32_t charaId, const Array<String>& texts, const String& arg);
    static Ref<SubForm> MakeTalkForm(const data::TalkData& talk, const String& arg);
    static Ref<SubForm> MakeNews(int32_t newsId, const String& arg);

    static constexpr int32_t EVENT_HAPPY = 0, EVENT_UNHAPPY = 1, EVENT_SPECIAL = 2, EVENT_HOTEL = 3,
                             EVENT_HAPPY_HOTEL = 4, EVENT_QUEST = 5, EVENT_ANALYZE = 6, EVENT_PARTS = 7,
                             EVENT_END = 8;
    struct EventLook {
        int32_t background, jingle, charas;  // -1 for none of the last two
    };
    static const std::array<EventLook, EVENT_END> EVENTPARAMS;

    static Ref<SubForm> MakeEvent(int32_t style, const String& text);
    static Ref<SubForm> MakeEvent(const Ints& styles, const Array<String>& texts, const String& arg);
    static Ref<SubForm> MakeEvent(const data::EventMessageData& message, const String& arg);
    // Makes a window of any type show a page of an event.
    Ref<EventDialogComponent> SetEvent(int32_t style, const String& text);
    Ref<EventDialogComponent> SetEvent(int32_t style, const Array<String>& texts);

    // What is in the rows of its list: ids, packs, facilities. Programs that play the game ask for it, since
    // they can't read the screen.
    std::vector<Value> Rows() const;

    // The window's State, which only its own file knows. It is made when it is first asked for. See
    // windows/WindowKind.h.
    template <class State>
    State& Own() const {
        if (!own_.has_value()) own_.emplace<State>();
        return std::any_cast<State&>(own_);
    }

    // Public, because drawing functions may use it too: it changes nothing.
    using MyFormBase::GetComponent;
    template <class T>
    Ref<T> GetComponent() const {
        return const_cast<SubForm*>(this)->MyFormBase::GetComponent<T>();
    }
    using MyFormBase::GetTouchValue;
    int32_t GetTouchValue(int32_t type) const {
        return const_cast<SubForm*>(this)->GetTouchValue(type, 0);
    }

    // ---- Lists of `count` rows, of which `rows` are in sight (windows/shared/Controls.cpp)

    static constexpr int32_t SHOW_UPKEEP_H = 7, SHOW_INVEST_H = 6, SHOW_BUILD_RECORD_H = 5,
                             SHOW_CUSTOMER_TARGET_H = 6, SHOW_BUILD_ITEM_H = 6, SHOW_ITEM_H = 6,
                             SHOW_ACTREC_H = 7, SHOW_FACILITY_H = 7, SHOW_LODGING_H = 7, SHOW_MOOD10_H = 7,
                             SHOW_COMBINATION_H = 7, SHOW_STOCK_H = 6, SHOW_PLANE_H = 4, SHOW_ROUTECITY_H = 5,
                             SHOW_TIMETABLE_H = 6, SHOW_SHOP_H = 5, SHOW_FLIGHTPLAN_H = 6, SHOW_SLOT_H = 3,
                             SHOW_AIRLINE_H = 6, SHOW_CUSTOMER_H = 7, SHOW_GOODS_H = 6, SHOW_RESEARCH_H = 6,
                             SHOW_RESIDENT_H = 6, SHOW_PARTS_H = 5, SHOW_FAIR_H = 6, SHOW_MATERIAL_H = 6,
                             SHOW_RANKING_H = 7, SHOW_CITY_H = 7;

    void ScrollControl(int32_t count, int32_t rows);  // up and down move the cursor, round at the ends
    void ScrollUpdate(int32_t count, int32_t rows) {
        ScrollUpdate(count, rows, select_);
    }
    void ScrollUpdate(int32_t count, int32_t rows, int32_t row);  // brings it into sight
    // Left and right jump by pages. Only one console works like that.
    void ScrollControlLR(int32_t count, int32_t rows) {
        ScrollControlLR(count, rows, select_, scrollValue_);
    }
    static void ScrollControlLR(int32_t count, int32_t rows, int32_t& select, int32_t& scroll);
    // Draws the scroll bar beside the window's box, longer by `expand`. Dragging it also sets the touch value
    // `selectType`, unless that is -1.
    static void DrawScroll(Graphics& g, const velto::framework::ui::WindowInfo& window, int32_t count,
                           int32_t rows, int32_t expand, int32_t selectType);

    // ---- Other controls (the same file)

    std::array<int32_t, 4> DrawCommand(Graphics& g, const String& text, float x, float y, int32_t anchor,
                                       bool active, int32_t margin, bool cursor) const;
    static velto::teskel::type::Size GetBuildTable();  // columns and rows of the catalogue
    void BeginWindow(Graphics& g) const;
    void EndWindow() const;
    void DrawTouchGuide(Graphics& g) const;  // in the area where touchGuidePoint_ was measured

    static constexpr int32_t CFGFLAG_MONEY = 1, CFGFLAG_POINT = 2, CFGFLAG_MEDAL = 4;
    static constexpr int32_t DICTIONARY_SPEED = 30;

    // ---- Life cycle

    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;
    bool IsShowLowerForm() const override;
    const Settings* GetSetting() const override;
    void SetTouchValue(int32_t type, int32_t value) override;

    // The one job of any window: setting up a new game (windows/system/NewGame.cpp).
    static const Id& THMODE_NEWGAME();
    Value OnThreadExecute(const Id& mode, const ThreadArgs& args) override;
    void OnThreadSuccess(const Id& mode, const ThreadArgs& args, const Value& result) override;
    bool OnThreadFailure(const Id& mode, const ThreadArgs& args, const std::exception_ptr& error) override;

    // ---- Where the player is in the window. A touch may also set these, so they may lie outside a list that
    // has become shorter

    int32_t select_ = 0, select2_ = 0;
    int32_t scrollValue_ = 0;  // the first row in sight
    int32_t tab_ = 0;
    int32_t focus_ = 0;  // which pane has the cursor
    int32_t page_ = 0;

    // ---- What the window is about, set by its opener. Records always exist; anything else may leave the
    // airport while the window is open.

    Ref<game::Human> human_;
    Ref<map::MapChip> mapchip_;
    Ref<map::Building> building_;
    Ref<map::RunWay> runway_;
    Ref<game::Airplane> airplane_;
    Ref<game::Parts> parts_;
    Ref<Object> object_;
    Ref<SubForm> sort_;  // of a sort menu: the list that it sorts
    data::AirlineData* airline_ = nullptr;
    data::AirplaneData* planeData_ = nullptr;
    data::Character* chara_ = nullptr;
    data::ChipArea* chipArea_ = nullptr;
    data::ChipModel* chipModel_ = nullptr;
    data::CityData* city_ = nullptr;
    data::FairData* fair_ = nullptr;
    data::GameEventData* gameEvent_ = nullptr;
    data::GoodsData* goods_ = nullptr;
    data::ItemData* item_ = nullptr;
    data::QuestData* quest_ = nullptr;
    data::RankupData* rankup_ = nullptr;
    data::TourData* tour_ = nullptr;
    Ref<ui::DataPack> data_;

    Ints list1_;  // what it lists; some windows find that out themselves when it is null
    Ref<ui::DataList> dataList_;
    Ints equipEffect_;  // the part that has just been fitted to a facility
    int32_t mode_ = 0, value1_ = 0, value3_ = 0, arg1_ = 0;
    static constexpr int32_t kUnannounced = 1;  // mode_ of a newspaper, until its announcement lies on it
    // Values of arg1_: the present was paid for; the paint is for an aircraft that the player is about to
    // buy.
    static constexpr int32_t kPaidPresent = 2, kPaintForPurchase = 1;
    int32_t buildFrame_ = 0;

    String text_;
    Array<String> textAry_, selectButtons_;
    Ints eventTypes_;  // of each page, like the next
    Array<String> eventTexts_;

    // Where the tutorial's finger points in this paint.
    mutable velto::teskel::type::Point touchGuidePoint_ = velto::teskel::type::Point::Null;

protected:
    using MyFormBase::OnUpdateSoftLabel;
    void OnUpdateSoftLabel(int32_t& left, int32_t& right, int32_t& third) override;
    void OnClose() override;

private:
    const WindowKind& Kind() const;
    velto::teskel::type::Point PlaceOnScreen();
    int32_t* TouchedField(int32_t kind) override;

    mutable std::any own_;
};

}  // namespace tarnwick::form
