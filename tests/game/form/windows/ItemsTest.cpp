// Notices, the inventory, the shops and the laboratory, played through on the model airport while its clock
// stands.
#include <map>

#include "base/teskel/form/UnaskedForms.h"
#include "framework/component/WorldComponent.h"
#include "framework/script/ScriptData.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/form/Announcer.h"
#include "game/form/GameForm.h"
#include "game/formula/CustomFormula.h"
#include "game/game/Human.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/game/flights/Airplane.h"
#include "game/game/flights/TimeTable.h"
#include "game/map/Demolition.h"
#include "game/surface/GameView.h"
#include "game/trial/ModelAirport.h"
#include "game/ui/DataPack.h"
#include "game/ui/Soft.h"
#include "game/ui/TouchGuide.h"
#include "game/ui/appdata/step/Rules.h"
#include "host/input/InputScript.h"
#include "host/recording/RecordingDrawing.h"
#include "tests/game/form/windows/WindowFixture.h"

namespace tarnwick {
namespace {

using namespace data;
using form::SubForm;
using game::Human;
using game::Parts;
using surface::GameView;
using ui::AppData;
using ui::DataPack;
using velto::teskel::form::UnaskedForms;

// Plays notices, inventory, shops and laboratory through their windows by key and click, then
// checks the stock, money, points and events they leave behind. The fixture first empties stocks
// and forgets past events; each test then gives itself just what it needs through helpers such as
// Give, SetMoney and Build. Open puts a window on top with its fields filled in, and PressThrough
// presses select until that window has gone. Limits are tested from both sides: one coin, medal or
// point short first, then enough.
constexpr const char *kSelectKey = "Return", *kEscapeKey = "Escape", *kLeftSoftKey = "LeftShift";

class ItemWindows : public WindowFixture {
protected:
    // Stocks begin at 0, so tests can compare with plain numbers. With the events reset, HasRun
    // tells what happened during the test, and people who speak only once will speak again.
    ItemWindows() {
        store().Init();
        for (ItemData* item : ItemData::data().With(ItemData::FLAG_INVENTORY))
            item->stock_ = 0;
        for (ChipModel& model : ChipModel::data())
            model.ClearStock();
        for (EventData& event : EventData::data())
            event.executed_ = false;
    }

    // The row number is packed into the value beside the select flag, the way the list registers
    // its rows for touch.
    void ClickRow(int32_t row) { Click(GameView::ID_SLIST, GameView::VALUE_SELECT | row); }
    // The first check keeps a window that never opened from passing as one that was read. Pressing
    // stops as soon as another window is on top, so that one gets no surplus key. A failed
    // assertion leaves this helper but not the test that called it.
    void PressThrough(const SubForm::Id& type) {
        ASSERT_TRUE(Shows(type));
        for (int32_t i = 0; i < 60 && Shows(type); i++)
            Press({kSelectKey});
        ASSERT_FALSE(Shows(type));
    }
    void Read(const SubForm::Id& type, const std::function<void(SubForm&)>& tell) {
        Open(type, tell);
        PressThrough(type);
    }

    static game::Store& store() { return game::Store::GetInstance(); }
    static bool HasRun(int32_t event) { return AppData::CheckAlreadyEvent(event); }
    // Books the difference, which may be negative: from 1000 to 123 it enters -877.
    static void SetMoney(int64_t money) { app().AddMoney(money - S::Money(), AppData::REPORT_ETC); }
    static void SetPoints(int64_t points) { AppData::AddPoint(points - S::Point()); }
    // Adds to what is there. A second call for the same item raises the stock and doesn't set it.
    static ItemData& Give(int32_t id, int32_t count) {
        ItemData::Get(id).AddStock(count);
        return ItemData::Get(id);
    }
    // Throws if the airport has no free site for the model, which ends the test at once.
    static Ref<map::Building> Build(int32_t modelId) {
        const auto site = trial::ModelAirport::FreeSite(ChipModel::Get(modelId)).value();
        return Place(modelId, site.Xi, site.Yi);
    }
    // The guest isn't part of the world yet. Tests in which others have to find him add him
    // themselves.
    static Ref<Human> Customer(const Character& chara) {
        return New<Human>(RefTo(&airport()), Human::TYPE_CUSTOMER, chara.id_);
    }
    // Clears all three kinds of wares, so that what a test puts on sale afterwards stands at row
    // 0.
    static void EmptyShelves() {
        for (ItemData& item : ItemData::data())
            item.saleNum_ = 0;
        for (ChipModel& model : ChipModel::data())
            model.saleNum_ = 0;
        for (AirplaneData& model : AirplaneData::data())
            model.sale_ = false;
    }
    // Leaves exactly one laboratory with an empty list: no subject to research and no aircraft to
    // improve. The greeting counts as held, so the first key goes to the list. Call it before
    // adding subjects, since it hides them all again.
    static void KeepOneLaboratory() {
        if (app().GetResearchMax() == 0) Build(ChipModel::ID_LABO);
        ASSERT_EQ(app().GetResearchMax(), 1);
        for (ItemData* subject : ItemData::researchItems_)
            subject->state_ = ItemData::STATE_UNFINDED;
        for (AirplaneData& model : AirplaneData::data())
            model.acquire_ = false;
        EventData::Get(EventData::ID_ENTER_LABO).executed_ = true;
    }
};

// ---- Notices

TEST_F(ItemWindows, ANoticeTakesEffectOnceItIsRead) {
    ChipModel& statue = *ChipModel::data().With(ChipModel::FLAG_UNIQUE).at(0);
    statue.state_ = ChipModel::STATE_UNFINDED;
    Open(SubForm::TYPE_NEW_BUILD, [&](SubForm& w) { w.data_ = DataPack::Make(statue); });
    // A key straight after the opening mustn't close the notice, nor make the statue available.
    Press({kEscapeKey});
    EXPECT_EQ(statue.state_, ChipModel::STATE_UNFINDED);
    // After this pause the notice listens, and closing it both reveals the statue and puts one
    // into stock.
    Frames(30);
    Click(GameView::ID_DLGCMD, 0);
    EXPECT_EQ(statue.state_, ChipModel::STATE_FINDED);
    EXPECT_EQ(statue.GetStockNum(), 1);

    GoodsData& wine = GoodsData::Get(GoodsData::ID_WINE);
    wine.state_ = GoodsData::STATE_UNFINDED;
    Read(SubForm::TYPE_NEW_GOODS, [&](SubForm& w) { w.goods_ = &wine; });
    EXPECT_EQ(wine.state_, GoodsData::STATE_FINDED);

    QuestData& request = QuestData::Get(QuestData::ID_LANDOWNER);
    request.state_ = QuestData::STATE_UNFINDED;
    Read(SubForm::TYPE_NEW_QUEST, [&](SubForm& w) { w.list1_ = Ints::Of({request.id_}); });
    EXPECT_EQ(request.state_, QuestData::STATE_FINDED);

    // The fleet has to be empty for the first aircraft to count as the first. After one round only
    // the first event has run, after two rounds both have.
    app().airplanes_.clear();
    for (const bool isSecond : {false, true}) {
        const auto plane = app().RegistAirplane(AirplaneData::Get(1), AirlineData::My());
        Read(SubForm::TYPE_PLANE_GET, [&](SubForm& w) { w.airplane_ = plane; });
        EXPECT_TRUE(HasRun(EventData::ID_FIRST_PLANE));
        EXPECT_EQ(HasRun(EventData::ID_SECOND_PLANE), isSecond);
    }
}

TEST_F(ItemWindows, ANoticeShowsNoKeyThatItDoesntHear) {
    for (const auto* type : {&SubForm::TYPE_NEW_SALE, &SubForm::TYPE_NEW_AIRLINE}) {
        // Fills in what either window needs, so that one setup serves both.
        Open(*type, [](SubForm& w) {
            w.item_ = &ItemData::Get(ItemData::ID_MEDAL);
            w.airline_ = &AirlineData::Get(1);
        });
        EXPECT_FALSE(ui::Soft::MODORU.IsShow()) << type->ToString().ToUtf8();
    }
}

TEST_F(ItemWindows, OnlyAStrangersVisitBringsANewKindOfCustomer) {
    Character& stranger = *Character::customers_.at(0);
    stranger.state_ = Character::STATE_UNFINDED;
    // Reading the visit leads on to the notice of a new kind of customer. Once that has been read
    // the kind is known, and the second visit below ends without it.
    Read(SubForm::TYPE_CUSTOMER_COMING, [&](SubForm& w) { w.human_ = Customer(stranger); });
    EXPECT_TRUE(UnaskedForms::Contains(forms().GetTopForm())) << "a quick second click mustn't leave it";
    PressThrough(SubForm::TYPE_NEW_CUSTOMER);
    Read(SubForm::TYPE_CUSTOMER_COMING, [&](SubForm& w) { w.human_ = Customer(stranger); });
    EXPECT_FALSE(Shows(SubForm::TYPE_NEW_CUSTOMER));
}

TEST_F(ItemWindows, AnInvitedGuestGainsWhatWasCounted) {
    const QuestData& request = *QuestData::invites_.at(0);
    const auto guest = Customer(*Character::customers_.at(0));
    guest->inviteQuestId_ = request.id_;
    Open(SubForm::TYPE_INVITE_COMING, [&](SubForm& w) { w.human_ = guest; });
    // Late enough for the window to listen, yet the two presses, two frames apart, come while the
    // points are still being counted up.
    Frames(30);
    Keys({kSelectKey});
    Frames(2);
    Keys({kSelectKey});
    EXPECT_TRUE(HasRun(EventData::ID_INVITE_MOOD_BONUS));
    EXPECT_EQ(guest->evalPoints_, 0) << "too early to skip";
    // Lets the counting finish by itself. The points are credited when the window is closed, not
    // when the number stands still.
    Frames(300);
    EXPECT_EQ(guest->evalPoints_, 0) << "nobody has read it yet";
    Click(GameView::ID_DLGSEL, 0);
    EXPECT_FALSE(Shows(SubForm::TYPE_INVITE_COMING));
    // The gain stays at least 5 below the guest's maximum.
    EXPECT_LE(guest->evalPoints_, guest->GetInviteSatisfactionMax() - 5);
    // The mood is good from 5 points on: 5 runs the good event, 4 the bad one, and one of the two
    // has to run.
    EXPECT_EQ(HasRun(EventData::ID_INVITE_MOOD_GOOD), guest->evalPoints_ >= 5);
    EXPECT_NE(HasRun(EventData::ID_INVITE_MOOD_BAD), HasRun(EventData::ID_INVITE_MOOD_GOOD));
}

TEST_F(ItemWindows, ATourIsPleasedAndBookedOnItsAircraftsFlightHome) {
    QuestData& request =
        *QuestData::data().FirstWhere([](auto& one) { return one.type_ == QuestData::Types::Tour; });
    const auto flight = New<game::TimeTable>();
    // The flight home is recognised by the aircraft, so the tour and the departure have to share
    // the same one.
    flight->plane_ = request.Tour().airplane_ = app().RegistAirplane(AirplaneData::Get(1), AirlineData::My());
    app().depatureTimeTable_.push_back(flight);
    std::vector<Ref<Human>> people;
    // The third guest is in the world as well but doesn't belong to the tour. He shows that the
    // window doesn't book everybody it finds.
    for (const size_t kind : {0, 1, 2}) {
        people.push_back(Customer(*Character::customers_.at(kind)));
        app().world_->Add(people.back());
    }
    people[0]->inviteQuestId_ = people[1]->inviteQuestId_ = request.id_;
    // The window is told of one member only. The other has to be found through the request they
    // share, and gets the same points.
    Read(SubForm::TYPE_INVITE_COMING, [&](SubForm& w) { w.human_ = people[0]; });
    EXPECT_NE(HasRun(EventData::ID_TOUR_MOOD_BAD), HasRun(EventData::ID_TOUR_MOOD_GOOD));
    EXPECT_EQ(people[0]->evalPoints_, people[1]->evalPoints_);
    ASSERT_EQ(flight->passengerList_.size(), 2u);
    for (const size_t member : {0, 1}) {
        EXPECT_EQ(people[member]->plan_, flight);
        EXPECT_EQ(flight->passengerList_[member]->human_, people[member]);
    }
    EXPECT_FALSE(people[2]->plan_);
}

TEST_F(ItemWindows, TheLastImprovementBringsABonus) {
    AirplaneData& model = AirplaneData::Get(1);
    // Capacity is complete from the start, so quality decides. One step short brings no bonus, and
    // at the maximum the count becomes 1.
    model.improveCapacity_ = model.capacityImproveMax_;
    for (const int32_t missing : {1, 0}) {
        model.improveQuality_ = model.qualityImproveMax_ - missing;
        Read(SubForm::TYPE_PLANE_IMPROVE_FINISH, [&](SubForm& w) { w.planeData_ = &model; });
        EXPECT_EQ(S::ImproveBonus(), 1 - missing);
    }
}

// ---- The inventory

TEST_F(ItemWindows, BoxesOpenThreeAtOnceAndEachOnlyOnce) {
    const ItemData& box = Give(ItemData::ID_GIFT_BOX, 4);
    const int64_t money = S::Money();
    const auto window = Open(SubForm::TYPE_STOCK);
    // Two keys open the boxes, and Escape comes too early to take what the first one holds.
    Press({kSelectKey, kSelectKey, kEscapeKey});
    EXPECT_EQ(S::Money(), money) << "the first box holds money, which isn't taken yet";
    Frames(25);
    Click(GameView::ID_DLGCMD, 0);
    EXPECT_GT(S::Money(), money);
    // Three of the four have been opened together, so 4 - 3 = 1 is left.
    EXPECT_EQ(box.GetStock(), 1);
    EXPECT_TRUE(HasRun(EventData::ID_FIRST_GIFT_OPEN));

    Click(GameView::ID_DLGSEL, GameView::VALUE_SELECT | 0);
    // Far more presses than the last box needs; a box opened twice would push the use count beyond
    // 4.
    for (int32_t i = 0; i < 20; i++)
        Press({kSelectKey});
    EXPECT_EQ(box.GetStock(), 0);
    EXPECT_EQ(box.useNum_, 4);
    // The open window has to follow the stock: its rows together must name as many things as the
    // inventory holds.
    int32_t listed = 0;
    for (const Value& row : window->Rows())
        listed += row.AsObject<DataPack>()->Num();
    EXPECT_EQ(listed, AppData::GetStock());
    Press({kEscapeKey});
    EXPECT_FALSE(Shows(SubForm::TYPE_STOCK));
}

TEST_F(ItemWindows, ThePhoneRingsAtHomeFirstAndIsKeptWhenNobodyIsLeft) {
    const ItemData& phone = Give(ItemData::ID_PHONE, 1);
    const auto cities = CityData::data().Where([](const CityData& city) { return city.mayorQuest_; });
    // With every city that has a mayor already found, there is nobody to call, and the phone must
    // not be used up.
    for (CityData* city : cities)
        city->state_ = CityData::STATE_FINDED;
    Open(SubForm::TYPE_STOCK);
    Press({kSelectKey, kSelectKey});
    EXPECT_EQ(phone.GetStock(), 1);

    // Resets both the city and its mayor's request, so that all of them can be called again.
    for (CityData* city : cities)
        city->state_ = city->mayorQuest_->state_ = 0;
    Press({kSelectKey, kSelectKey});
    Until([] { return !Shows(SubForm::TYPE_STOCK); });
    EXPECT_EQ(phone.GetStock(), 0);
    // The city is worked out from the person who is speaking, since the window doesn't report whom
    // it has called.
    const CityData* called =
        CityData::data().FirstWhere([](const CityData& city) { return city.mayor_ == S::TalkChara(); });
    ASSERT_TRUE(called);
    EXPECT_TRUE(called->Check(CityData::FLAG_NATIONAL));
    EXPECT_TRUE(HasRun(EventData::ID_CALL_MAYOR));
}

TEST_F(ItemWindows, TheHandPointsAtTheButtonInAWideWindow) {
    struct Hand : ui::TouchGuide {
        void DrawTouchGuide(velto::teskel::ui::Graphics& g, int32_t x, int32_t) override {
            // Turns the drawing position into a screen position: the origin is added first, then
            // the scale in percent applied. An origin of 100, an x of 60 and a scale of 150 give
            // 240.
            screenX = (g.GetOriginFX() + x) * g.GetScale() / 100;
        }
        float screenX = 0;
    };
    const auto hand = New<Hand>();
    hand->Add(Hand::ID_PHONE);
    app().SetTouchGuide(hand);
    Give(ItemData::ID_PHONE, 1);
    // Set before the window opens, because a window that is wider than usual shifts the origin the
    // hand has to respect.
    Play("size 1280 720");
    Open(SubForm::TYPE_STOCK);
    // Compared with the place where the button really takes touches, allowing 3 pixels for
    // rounding.
    EXPECT_NEAR(hand->screenX, trial::FindControl(GameView::ID_DLGSEL, GameView::VALUE_SELECT)->at.X, 3);
}

TEST_F(ItemWindows, ADeedHandsOverToThePlayScreen) {
    const ItemData& deed = Give(ItemData::ID_LAND_EXPAND, 2);
    forms().ChangeCurrentForm(app().frmGame_);
    Frames(3);
    ASSERT_TRUE(app().frmGame_->CanExtendLand());
    // The menu lies beneath the inventory, as in play. Using a deed has to close both, or the play
    // screen wouldn't be on top.
    Open(SubForm::TYPE_MAIN_MENU);
    Open(SubForm::TYPE_STOCK);
    Press({kSelectKey, kSelectKey});
    EXPECT_EQ(deed.GetStock(), 1);
    EXPECT_TRUE(IsOnTop<form::GameForm>());
    EXPECT_TRUE(app().frmGame_->state_ == form::GameForm::STATE_EXTENTION);
}

TEST_F(ItemWindows, APartThatFitsNothingBuiltNamesWhatItIsFor) {
    const PartsData& kind = PartsData::Get(0);
    // Removes every facility the part could go into, so that the window has nothing built to list.
    for (const int32_t model : kind.facilities_)
        for (const auto& facility : FacilitiesOf(model))
            map::Demolish(airport().GetMapchip(facility->xi_, facility->yi_));
    const auto part = New<Parts>(kind, 1);
    const auto list = Open(SubForm::TYPE_FACILITY_EQUIP_LIST, [&](SubForm& w) { w.parts_ = part; });

    // Has to exist before the window is drawn, as it catches the labels of that drawing.
    host::RecordingDrawing drawing;
    velto::teskel::ui::Graphics g;
    list->Draw(g);
    const auto labels = drawing.Of(host::DrawCall::Kind::Label);
    for (const int32_t model : kind.facilities_) {
        const auto name = ChipModel::Get(model).name_.View();
        // Exactly once for each model: 0 would leave the player guessing, 2 would be a repetition.
        EXPECT_EQ(std::ranges::count(labels, name, &host::DrawCall::text), 1) << model;
    }
}

TEST_F(ItemWindows, PartsChangePlacesWithTheFittedOne) {
    const PartsData& kind = *PartsData::data().FirstWhere([](const PartsData& one) {
        return one.levelMax_ > 1 && ChipModel::Get(one.facilities_[0]).HasParts();
    });
    const Parts plain(kind, 1), better(kind, 2);
    const auto facility = Build(kind.facilities_[0]);
    // Every facility that takes this kind gets the plain part, so whichever one the list offers
    // first, a plain part comes back in exchange.
    for (const auto& other : airport().GetBuildings())
        if (kind.CheckEquip(other->Model())) other->parts_ = New<Parts>(plain);
    store().Add(better);

    const auto stock = Open(SubForm::TYPE_STOCK);
    Press({"Right", kSelectKey});
    PressThrough(SubForm::TYPE_FACILITY_EQUIP_LIST);
    // The better part leaves the stock and the plain one enters it, so the total stays at 1.
    EXPECT_EQ(store().GetStock(better), 0);
    EXPECT_EQ(store().GetStock(plain), 1);
    EXPECT_EQ(stock->Rows().size(), 2u);
    Press({kEscapeKey});

    const auto choose = [&](SubForm& w) {
        w.building_ = facility;
        w.parts_ = facility->parts_;
        w.dataList_ = New<ui::DataList>(0);
        // Row 0 means no part, row 1 is a level of which 0 are in stock, and row 2 is the fitted
        // part, where the cursor has to start.
        w.dataList_->List = {nullptr, DataPack::Make(New<Parts>(kind, 3), 0),
                             DataPack::Make(facility->parts_)};
    };
    EXPECT_EQ(Open(SubForm::TYPE_PARTS_SELECT, choose)->select_, 2);
    // Up reaches the row with 0 in stock, which must not be taken.
    Press({"Up", kSelectKey});
    EXPECT_TRUE(facility->parts_) << "none of those in stock";
    ClickRow(0);
    // The second click on the empty row takes the part off. It joins the one already in stock,
    // which makes 2.
    ClickRow(0);
    EXPECT_FALSE(facility->parts_);
    EXPECT_EQ(store().GetTotal(), 2);
}

TEST_F(ItemWindows, AnItemsFurtherEffectsCountPageByPage) {
    ChipModel* model = nullptr;
    // The inner search leaves its result in the outer variable. It stops at the first item that
    // has a suitable facility, so both belong together afterwards; if no item fits, the check
    // below ends the test.
    ItemData* item = ItemData::data().FirstWhere([&](const ItemData& one) {
        model = ChipModel::data().FirstWhere([&](const ChipModel& on) {
            if (!on.CheckInVisit() || one.category_ != CategoryData::ID_ITEM) return false;
            const auto effect = on.GetItemUseEffect(one);
            return effect.QualityUp > 0 && !effect.AffinityUp.IsNull();
        });
        return model;
    });
    ASSERT_TRUE(item);
    // Read before the use, together with the values it will be added to.
    const auto effect = model->GetItemUseEffect(*item);
    const int32_t quality = model->GetQuality(), mood = model->moodUp_;
    const auto affinity = [&] { return velto::framework::util::VfUtil::Sum(model->customerZoneAffinity_); };
    const int32_t before = affinity();
    item->AddStock(1);
    Open(SubForm::TYPE_USE_ITEM, [&](SubForm& w) {
        w.list1_ = Ints::Of({item->id_});
        w.chipModel_ = model;
    });
    Press({kSelectKey});
    EXPECT_EQ(model->GetQuality(), quality + effect.QualityUp);
    // The first page raises quality alone. Affinity and mood follow while the next window is read.
    EXPECT_EQ(affinity(), before);
    PressThrough(SubForm::TYPE_USE_ITEM_EFFECT);
    EXPECT_EQ(affinity(), before + velto::framework::util::VfUtil::Sum(effect.AffinityUp));
    EXPECT_EQ(model->moodUp_, mood + effect.MoodUp);
    Press({kSelectKey});
    EXPECT_TRUE(Shows(SubForm::TYPE_USE_ITEM)) << "there was only one";
    EXPECT_EQ(model->GetItemUseNum(*item), 1);
}

TEST_F(ItemWindows, TheBoostRaisesFiveFacilitiesAfterItHasBeenShown) {
    const ItemData& amber = Give(ItemData::ID_AUB, 1);
    Open(SubForm::TYPE_STOCK);
    Press({kSelectKey});
    Until([] { return Shows(SubForm::TYPE_USE_AUB); });
    Frames(3);
    // Noted only now, when the window is up, so that nothing before it is counted as a rise.
    std::map<int32_t, int32_t> before;  // of each model
    for (const ChipModel& model : ChipModel::data())
        before[model.id_] = model.GetQuality();
    const auto risen = [&] {
        const auto hasRisen = [&](const ChipModel& model) {
            return model.GetQuality() > before.at(model.id_);
        };
        return std::ssize(ChipModel::data().Where(hasRisen));
    };
    // The first press shows the boost without applying it; the second raises five models, no more
    // and no fewer.
    Press({kSelectKey});
    EXPECT_EQ(risen(), 0);
    Press({kSelectKey});
    EXPECT_EQ(risen(), 5);
    EXPECT_EQ(amber.GetStock(), 0);
}

// ---- The shops

TEST_F(ItemWindows, TheShopSellsWhatIsLeftToWhoCanPay) {
    EmptyShelves();
    ItemData& item = *ItemData::InCategory(CategoryData::ID_ITEM).at(0);
    ChipModel& model =
        *ChipModel::data().FirstWhere([](auto& one) { return one.arrivalCategory_ != -1 && one.IsStock(); });
    // Two of each, so that the last one can be bought and a third must not be.
    item.saleNum_ = model.saleNum_ = 2;
    model.state_ = ChipModel::STATE_UNFINDED;
    // One short of the price, so the first attempt has to fail for lack of money.
    SetMoney(item.GetPrice() - 1);
    Open(SubForm::TYPE_SHOP);
    Press({"Down", kSelectKey});
    EXPECT_EQ(item.GetStock(), 0);

    SetMoney(10'000'000);
    // Holds what should be left after each purchase, worked out before it, and is carried on
    // through the whole test.
    int64_t left = S::Money() - item.GetPrice();
    ClickRow(0);
    EXPECT_EQ(item.GetStock(), 0) << "the first tap only marks";
    ClickRow(0);
    EXPECT_EQ(S::Money(), left);
    EXPECT_TRUE(HasRun(EventData::ID_PURCHASE_FINISH));
    left -= item.GetPrice();
    // One item is still on the shelf. The first select buys it, and the two after it mustn't buy
    // the facility that moves up.
    Press({"Down", kSelectKey, kSelectKey, kSelectKey});
    EXPECT_EQ(item.GetStock(), 2);
    EXPECT_EQ(S::Money(), left);

    left -= model.GetPrice();
    Press({"Down", kSelectKey});
    PressThrough(SubForm::TYPE_NEW_BUILD);
    // Read after the notice, which belongs to the first purchase and has already delivered its
    // facility.
    const int32_t stock = model.GetStockNum();
    Press({kSelectKey});
    EXPECT_EQ(S::Money(), left) << "a key too many after the notice";
    left -= model.GetPrice();
    // An arrow lights the row again, and only then does select buy the second and last facility.
    Press({"Down", kSelectKey, kEscapeKey});
    EXPECT_EQ(model.GetStockNum(), stock + 1);
    EXPECT_EQ(S::Money(), left);
    EXPECT_TRUE(HasRun(EventData::ID_MERCHANT_OUT));

    Open(SubForm::TYPE_SHOP);
    Press({"Down", kSelectKey, kEscapeKey});
    EXPECT_FALSE(Shows(SubForm::TYPE_SHOP));
}

TEST_F(ItemWindows, TheShopSellsNoFacilityThatThePlayerCanBuildAlready) {
    EmptyShelves();
    // A facility that isn't counted in stock can be built freely once it is known, so a second
    // copy would be worth nothing.
    ChipModel& model =
        *ChipModel::data().FirstWhere([](auto& one) { return one.arrivalCategory_ != -1 && !one.IsStock(); });
    const auto expectNothingToBuy = [&](const char* when) {
        const int64_t money = S::Money();
        Open(SubForm::TYPE_SHOP);
        // The shop must not even show a first row; the keys after it make sure that nothing is
        // sold unseen either.
        EXPECT_FALSE(trial::FindControl(GameView::ID_SLIST, GameView::VALUE_SELECT | 0)) << when;
        Press({kSelectKey, kEscapeKey});
        EXPECT_EQ(S::Money(), money) << when;
    };
    SetMoney(10'000'000);
    model.state_ = ChipModel::STATE_UNFINDED;
    // Two on the shelf, so that it is the rule and not an empty shelf that stops the second
    // purchase.
    model.saleNum_ = 2;
    Open(SubForm::TYPE_SHOP);
    Press({"Down", kSelectKey});
    PressThrough(SubForm::TYPE_NEW_BUILD);
    const int64_t left = S::Money();
    Press({"Down", kSelectKey, kEscapeKey});
    EXPECT_EQ(S::Money(), left) << "one is enough";
    expectNothingToBuy("bought before");

    model.saleNum_ = 0;
    model.sales_ = false;
    // The facility is made to look as if it were still waiting for its first sale. As the player
    // knows it already, releasing the wares has to leave it out.
    model.autoSaleWait_ = 1;
    ui::step::ReleaseWares();
    EXPECT_EQ(model.saleNum_, 0) << "won before the shop had it";
}

TEST_F(ItemWindows, MedalsBuyPrizes) {
    const ItemData& medal = Give(ItemData::ID_MEDAL, 1);
    Open(SubForm::TYPE_STOCK);
    Press({kSelectKey});
    ASSERT_TRUE(Shows(SubForm::TYPE_MEDAL_SHOP));
    const auto window = As<SubForm>(forms().GetTopForm());
    const std::vector<Value> rows = window->Rows();
    // A prize of which just one is left, so a single purchase has to bring its number for sale to
    // 0.
    const auto single =
        std::ranges::find_if(rows, [](const Value& row) { return row.AsObject<DataPack>()->Num() == 1; });
    ASSERT_NE(single, rows.end());
    window->select_ = static_cast<int32_t>(single - rows.begin());
    const ItemData& prize = *single->AsObject<DataPack>()->Get<ItemData>();
    const int32_t price = prize.GetPrice();
    // Together with the first medal this makes one less than the price. For a price of 10 that is
    // 1 + 8 = 9; the 2 given later make 11, and 1 is left.
    Give(ItemData::ID_MEDAL, price - 2);
    Press({kSelectKey});
    EXPECT_EQ(prize.buyNum_, 0);
    Give(ItemData::ID_MEDAL, 2);
    Press({kSelectKey});
    EXPECT_EQ(prize.buyNum_, 1);
    EXPECT_EQ(prize.saleNum_, 0);
    EXPECT_EQ(medal.GetStock(), 1);
}

TEST_F(ItemWindows, ThePedlarLeavesForHalfAYearWhenHeIsSoldOut) {
    PartsData& kind = *PartsData::data().begin();
    ItemData& seed = ItemData::Get(ItemData::ID_SEED_MOOD);
    // An unknown kind brings its own notice with the first purchase. The second part of the same
    // kind comes as a plain gift.
    kind.state_ = PartsData::STATE_UNFINDED;
    const auto offer = [](const auto& ware, int32_t price) {
        return DataPack::Make(ware, 1, Ints::Of({price}));
    };
    // The prices 100, 20 and 3 add up to the 123 that the player owns, so selling out leaves him
    // with exactly 0.
    app().specialSales_ = {offer(New<Parts>(kind, 1), 100), offer(New<Parts>(kind, 1), 20),
                           DataPack::Make(seed, 1, Ints::Of({3}))};
    const ItemData& flyer = Give(ItemData::ID_FLYER, 1);
    SetTime(2, 9, 12);
    SetMoney(123);
    Open(SubForm::TYPE_SPECIAL_SHOP);
    Press({"Down", kSelectKey});  // any arrow begins with the first
    PressThrough(SubForm::TYPE_NEW_PARTS);
    // The first of these keys follows the notice too closely to buy anything; the arrow lights an
    // offer again before select takes it.
    Press({kSelectKey, "Right", kSelectKey});
    PressThrough(SubForm::TYPE_GIFT);
    EXPECT_EQ(store().GetStock(Parts(kind, 1)), 2);
    Click(GameView::ID_DLGSEL, GameView::VALUE_SELECT | 2);
    Click(GameView::ID_DLGSEL, GameView::VALUE_SELECT | 2);
    PressThrough(SubForm::TYPE_GIFT);
    // With the third offer gone there is nothing left to sell, and the window closes by itself.
    EXPECT_FALSE(Shows(SubForm::TYPE_SPECIAL_SHOP));
    EXPECT_EQ(seed.GetStock(), 1);
    EXPECT_EQ(S::Money(), 0);
    EXPECT_EQ(flyer.GetStock(), 0);
    // Half a year after month 9 of year 2: 9 + 6 = 15, which is month 3 of year 3.
    EXPECT_EQ(S::SpecialsaleTime(), AppData::GetGameTime(3, 3, 0));
    EXPECT_TRUE(HasRun(EventData::ID_SPECIALSHOP_SOLDOUT));
}

TEST_F(ItemWindows, ThePedlarGoesWhenHeIsSentAway) {
    // Set to 0, so that any date for his next visit shows as a larger number.
    S::SetSpecialsaleTime(0);
    Open(SubForm::TYPE_SPECIAL_SHOP);
    Press({"Escape"});
    EXPECT_FALSE(Shows(SubForm::TYPE_SPECIAL_SHOP));
    EXPECT_GT(S::SpecialsaleTime(), 0);
}

// A line of the flyer has room for twelve Japanese letters. A longer one would break anywhere, even in a
// price.
TEST_F(ItemWindows, TheFlyersOffersFitTheirLines) {
    const auto review = [](const String& message, const String& name) {
        if (message.IsNullOrEmpty()) return;
        // Measured as it is shown, with the wide space in front, the name filled in and a price of
        // full length.
        const String offer = (u"\u3000" + message).Replace(u"<0>", name).Replace(u"<1>", u"999,999G");
        for (const String& line : offer.Split(u'\n')) {
            const auto narrow =
                std::ranges::count_if(line.View(), [](char16_t letter) { return letter < 256; });
            // A narrow letter counts as 0.6 of a wide one. Eight wide and six narrow letters give
            // 14 - 0.4 * 6 = 11.6, which still fits.
            EXPECT_LE(static_cast<double>(line.Length()) - 0.4 * static_cast<double>(narrow), 12)
                << line.ToUtf8();
        }
    };
    for (const ItemData& item : ItemData::data())
        review(item.flyerMessage_, item.name_);
    for (const PartsData& parts : PartsData::data())
        review(parts.flyerMessage_, parts.name_);
}

// In each of these, somebody speaks first. The test turns the pages with the select key.
TEST_F(ItemWindows, TheKeyThatTurnsAPageBuysNothing) {
    EmptyShelves();
    KeepOneLaboratory();
    // The laboratory has to greet the player here, which the helper has just switched off.
    EventData::Get(EventData::ID_ENTER_LABO).executed_ = false;
    ItemData::researchItems2_.at(0)->Find();
    ItemData::InCategory(CategoryData::ID_ITEM).at(0)->saleNum_ = 3;
    Give(ItemData::ID_MEDAL, 900);
    SetMoney(10'000'000);
    SetPoints(10'000);
    // All three means of payment together, so that one comparison serves every window, whatever it
    // charges.
    const auto purse = [] {
        return std::tuple(S::Money(), S::Point(), ItemData::Get(ItemData::ID_MEDAL).GetStock());
    };
    const std::pair<SubForm::Id, const char*> windows[] = {{SubForm::TYPE_SHOP, "Down"},
                                                           {SubForm::TYPE_MEDAL_SHOP, "Down"},
                                                           {SubForm::TYPE_SPECIAL_SHOP, "Right"},
                                                           {SubForm::TYPE_LABORATORY, "Down"}};
    for (const auto& [type, key] : windows) {
        SCOPED_TRACE(type.Value);
        const auto before = purse();
        const auto window = Open(type);
        // Two selects turn the pages of the greeting. At the end of them no row may be lit, or the
        // second would have bought it.
        Press({kSelectKey, kSelectKey});
        EXPECT_EQ(purse(), before);
        Press({key});
        // The first arrow lights row 0, whatever its direction, and from then on select pays.
        EXPECT_EQ(window->select_, 0);
        Press({kSelectKey});
        EXPECT_NE(purse(), before);
        if (type == SubForm::TYPE_SHOP) {
            const auto paid = purse();
            Press({kSelectKey});
            EXPECT_EQ(purse(), paid) << "he is thanked for the first purchase";
        }
        if (type == SubForm::TYPE_MEDAL_SHOP) {
            const int32_t medals = ItemData::Get(ItemData::ID_MEDAL).GetStock();
            // Enough presses to get through the handing over and come back. None of them may buy
            // another prize.
            for (int32_t i = 0; i < 20; i++)
                Press({kSelectKey});
            EXPECT_EQ(forms().GetTopForm(), window) << "the prize has been handed over";
            EXPECT_EQ(ItemData::Get(ItemData::ID_MEDAL).GetStock(), medals);
        }
        forms().ChangeCurrentForm(app().frmGame_);
        Frames(4);
    }
}

TEST_F(ItemWindows, ALitRowAnswersAtAnyPace) {
    UnaskedForms::AlsoForPrograms = true;
    const Finally quickAgain([] { UnaskedForms::AlsoForPrograms = false; });
    EmptyShelves();
    ItemData& seed = ItemData::Get(ItemData::ID_SEED_MOOD);
    // The six rounds of five presses below need 30, so the shelf can't run out.
    seed.saleNum_ = 99;
    // With both speeches already held, nothing stands between the keys and the row, which is lit
    // without an arrow.
    for (const int32_t event : {EventData::ID_MERCHANT_IN, EventData::ID_PURCHASE_FINISH})
        EventData::Get(event).executed_ = true;
    SetMoney(1'000'000'000);
    Open(SubForm::TYPE_SHOP);
    Press({"Return"});
    EXPECT_EQ(seed.GetStock(), 0) << "it was meant for the menu";
    Frames(10);
    int32_t bought = 0;
    for (const int32_t frames : {2, 4, 6, 10, 16, 20}) {  // a tenth of a second to a whole one
        std::string steadily;
        for (int32_t presses = 0; presses < 5; presses++)
            steadily += std::to_string(presses * frames) + " key Return\n";
        host::InputScript player(steadily);
        // Runs one full gap beyond the last press, so the next round starts at the same pace.
        for (int32_t frame = 0; frame < 5 * frames; frame++) {
            player.NextFrame();
            Frames();
        }
        // The expected total grows with each round, 5, 10 and so on up to 30, so a lost press
        // shows at the pace that lost it.
        EXPECT_EQ(seed.GetStock(), bought += 5) << "once in " << frames << " frames";
    }
}

// ---- All lists

// A touch sets the cursor by what was painted, and the list may be shorter by then.
TEST_F(ItemWindows, NothingIsChosenBehindTheEndOfAList) {
    KeepOneLaboratory();
    for (ItemData* subject : ItemData::researchItems_)
        subject->state_ = ItemData::STATE_FINDED;
    // Fills the lists that draw on the inventory, as an empty list would have no end to go beyond.
    for (ItemData& item : ItemData::data())
        item.stock_ = 1;
    for (const SubForm::Id& type :
         {SubForm::TYPE_STOCK, SubForm::TYPE_SHOP, SubForm::TYPE_MEDAL_SHOP, SubForm::TYPE_LABORATORY,
          SubForm::TYPE_ANALYZE_SELECT, SubForm::TYPE_USE_ITEM, SubForm::TYPE_ITEM_FACILITY_LIST}) {
        SCOPED_TRACE(type.Value);
        // Fills in the fields for all of these windows at once.
        const auto window = Open(type, [](SubForm& w) {
            const auto items = ItemData::InCategory(CategoryData::ID_ITEM);
            w.item_ = items.at(0);
            w.list1_ = Ints::Of({items.at(0)->id_, items.at(1)->id_});
            w.chipModel_ = &ChipModel::Get(ChipModel::ID_CAFE);
        });
        // Up goes round to the last row. An index above 0 proves that the list has several rows.
        Press({"Up"});
        ASSERT_GT(window->select_, 0);
        for (const size_t behind : {0, 50}) {
            // 0 gives the index just behind the last row, 50 one far beyond. Neither may open or
            // close a window.
            window->select_ = static_cast<int32_t>(window->Rows().size() + behind);
            Press({kSelectKey});
            EXPECT_EQ(forms().GetTopForm(), window) << "nothing is chosen";
        }
        // The arrows have to bring the cursor back into the list, and the window still has to
        // close normally.
        Press({"Down", "Up"});
        Press({kEscapeKey});
        EXPECT_FALSE(Shows(type));
    }
}

// ---- The laboratory

TEST_F(ItemWindows, ALaboratoryDoesOneThingAtATime) {
    KeepOneLaboratory();
    ItemData& subject = *ItemData::researchItems2_.at(0);
    subject.Find();
    Give(ItemData::analyzeItems_.at(0)->id_, 1);
    // One point short, so the first select is refused and the single point added later makes the
    // difference.
    SetPoints(subject.GetResearchCost() - 1);
    Open(SubForm::TYPE_LABORATORY);
    Press({kSelectKey});
    EXPECT_EQ(subject.state_, ItemData::STATE_FINDED);
    AppData::AddPoint(1);
    Press({kSelectKey});
    EXPECT_EQ(subject.state_, ItemData::STATE_RESEARCH);
    EXPECT_EQ(S::Point(), 0);

    Open(SubForm::TYPE_LABORATORY);
    Press({kSelectKey});
    EXPECT_FALSE(HasRun(EventData::ID_RESEARCH_FULL));
    // Up reaches the last row, the analysis, which is refused because the laboratory is busy with
    // the research.
    Press({"Up", kSelectKey});
    EXPECT_TRUE(HasRun(EventData::ID_RESEARCH_FULL));
    EXPECT_TRUE(Shows(SubForm::TYPE_LABORATORY));
}

TEST_F(ItemWindows, ANewAircraftIsShownBeforeItsResearchIsPaid) {
    KeepOneLaboratory();
    ItemData& subject = *ItemData::planeItems_.at(0);
    subject.Find();
    // One more than the cost, so that exactly 1 is left if it is paid once.
    SetPoints(subject.GetResearchCost() + 1);
    app().airplanes_.clear();  // it needs a hangar
    Open(SubForm::TYPE_LABORATORY);
    Press({kSelectKey});
    ASSERT_TRUE(Shows(SubForm::TYPE_PLANE_SHOP));
    // Leaving the aircraft's window goes back without starting or paying for the research.
    Press({kEscapeKey});
    EXPECT_EQ(subject.state_, ItemData::STATE_FINDED);
    // The number of steps isn't fixed here, but pressing stops once the research has begun.
    for (int32_t i = 0; i < 3 && subject.state_ == ItemData::STATE_FINDED; i++)
        Press({kSelectKey});
    EXPECT_EQ(subject.state_, ItemData::STATE_RESEARCH);
    EXPECT_EQ(S::Point(), 1);
}

TEST_F(ItemWindows, AnImprovementIsPaidAfterYes) {
    KeepOneLaboratory();
    AirplaneData& model =
        *AirplaneData::data().FirstWhere([](auto& one) { return one.GetImproveQualityCost() > 0; });
    // The helper has taken all aircraft off the list, so this one is the only entry.
    model.acquire_ = true;
    const int32_t cost = model.GetImproveQualityCost();
    SetPoints(cost);
    Open(SubForm::TYPE_LABORATORY);
    // The keys lead into the choice of improvements, and up to this point nothing may be paid.
    Press({kSelectKey, kSelectKey, kEscapeKey});
    EXPECT_EQ(S::Point(), cost);
    // Row 1 is quality, which the improvement type below confirms.
    Click(GameView::ID_DLGSEL, GameView::VALUE_SELECT | 1);
    Press({kSelectKey});
    EXPECT_EQ(model.improveType_, AirplaneData::ImproveTypes::Quality);
    EXPECT_EQ(S::Point(), 0);
    EXPECT_FALSE(As<SubForm>(forms().GetTopForm()));
}

// One that can't be improved would stay in the laboratory's list for ever, without any use.
TEST_F(ItemWindows, AllAircraftWithAPriceCanBeImproved) {
    // Aircraft without a price are passed over. For the others one way to improve is enough: costs
    // of 0 and 30 pass, 0 and 0 don't.
    for (const AirplaneData& model : AirplaneData::data())
        EXPECT_TRUE(model.price_ < 1 || model.GetImproveCapacityCost() + model.GetImproveQualityCost() > 0)
            << model.id_;
}

TEST_F(ItemWindows, AnAnalysisTakesTheItemAndLaterGivesItsPoints) {
    KeepOneLaboratory();
    ItemData& item = Give(ItemData::analyzeItems_.at(0)->id_, 1);
    SetPoints(0);
    Open(SubForm::TYPE_LABORATORY);
    // Up goes to the last row, where the analysis stands. The first select opens the choice of
    // items, the second hands over the item.
    Press({"Up", kSelectKey, kSelectKey});
    EXPECT_EQ(item.GetStock(), 0);
    EXPECT_EQ(app().GetResearchNum(), 1);
    EXPECT_FALSE(As<SubForm>(forms().GetTopForm()));
    // The points come with the notice at the end, so starting the analysis has to leave them at 0.
    Read(SubForm::TYPE_ANALYZE_FINISH, [&](SubForm& w) { w.item_ = &item; });
    EXPECT_EQ(S::Point(), item.analyzePoint_);
}

TEST_F(ItemWindows, AnUpgradeUsesUpTheChosenTwo) {
    KeepOneLaboratory();
    const PartsData& kind = *PartsData::data().FirstWhere([](auto& one) { return one.levelMax_ > 1; });
    const Parts plain(kind, 1), better(kind, 2);
    const auto facility = Build(kind.facilities_[0]);
    // A fitted part counts as material too, so the laboratory offers this kind although none is in
    // stock.
    facility->parts_ = New<Parts>(plain);
    Open(SubForm::TYPE_LABORATORY);
    Press({kSelectKey, kSelectKey});
    EXPECT_TRUE(Shows(SubForm::TYPE_UPGRADE_PARTS_SELECT)) << "one is not enough";

    // Now there are three plain parts, one fitted and two in stock, and the player has to choose
    // two of them.
    store().Add(plain);
    store().Add(plain);
    SetPoints(better.GetUpgradeCost());
    Press({kSelectKey, kSelectKey, kLeftSoftKey, "Down", kSelectKey});
    ClickRow(2);  // takes the place of the second
    Click(GameView::ID_DLGCMD, GameView::VALUE_FOCUS | 1);
    Press({kSelectKey});
    // The fitted part and one from the stock have been used: of three, one remains. The job notes
    // 2, the level it is working towards.
    EXPECT_FALSE(facility->parts_);
    EXPECT_EQ(store().GetStock(plain), 1);
    EXPECT_EQ(S::Point(), 0);
    EXPECT_EQ(app().upgradeParts_.at(0)[1], 2);
    EXPECT_FALSE(As<SubForm>(forms().GetTopForm()));

    // The finished part enters the stock when its notice is read, not when the job begins.
    Read(SubForm::TYPE_UPGRADE_PARTS_FINISH, [&](SubForm& w) { w.parts_ = New<Parts>(better); });
    EXPECT_EQ(store().GetStock(better), 1);
}

}  // namespace
}  // namespace tarnwick
