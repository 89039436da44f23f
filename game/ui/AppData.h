// The running game: its screens, its two worlds, its lists, and the rules around the numbers that S keeps.
// There is one object, made at start-up and never replaced; a new game or a load replaces what it holds.
//
// It is a large class, so its code lies in appdata/, in the file that each heading below names. Nearly every
// file includes this header, so it declares forward and includes nothing that draws. UI thread only.
#pragma once

#include <array>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "framework/main/VfAppData.h"
#include "game/GameCalender.h"
#include "game/ui/appdata/Forward.h"

namespace tarnwick::ui {

class AppData : public velto::framework::main::VfAppData {
    using FormBase = velto::teskel::form::FormBase;
    using Graphics = velto::teskel::ui::Graphics;
    using Location = velto::teskel::type::Location;
    using Point = velto::teskel::type::Point;
    using ScriptData = velto::framework::script::ScriptData;
    using Seb = velto::teskel::ui::Seb;
    using WorldComponent = velto::framework::component::WorldComponent;
    using Ints = Array<int32_t>;
    template <class T>
    using List = std::vector<Ref<T>>;

public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static AppData& GetInstance();  // throws before the start

    AppData();
    ~AppData() override;
    void Init() override;  // makes the screens, and starts the framework with the first

    enum Trophy : int32_t {
        TROPHY_VELTO,
        TROPHY_ENDING,
        TROPHY_WORLD,
        TROPHY_INTERNATIONAL,
        TROPHY_THIEF,
        TROPHY_AIRPLANE,
        TROPHY_RANK_8,
        TROPHY_RANK_6,
        TROPHY_RANK_4,
        TROPHY_RANK_2,
        TROPHY_END
    };
    static constexpr int32_t REVIEW_MEDALS = 2;

    String platform_;
    bool alphaRectPossible_ = false;

    // ---- Saves (AppData.cpp). savedata::SaveManager fills all that follows, and packs it.

    static constexpr int32_t RS_SYSTEM = 0, RS_RESOURCE = 1;  // record stores
    static constexpr int32_t RSSYS_SYSSAVE = 0, RSSYS_SAVE1 = 1, RSSYS_SAVE2 = 2, RSSYS_AUTO1 = 3,
                             RSSYS_AUTO2 = 4;

    Ref<savedata::TakeData> take_;  // set at the end of the boot
    std::vector<String> strTable_;
    bool requestAutoSave_ = false;

    static Ref<savedata::SystemData> sysSave_();
    static Ref<savedata::SaveData> save_();
    void BeginGame();    // makes the worlds and the other single objects of a game, all empty
    void ReleaseGame();  // drops them and empties the lists, without calling any rule

    // ---- Screens (Screens.cpp)

    Ref<form::BootForm> frmBoot_;
    Ref<form::TitleForm> frmTitle_;
    Ref<form::GameForm> frmGame_;
    Ref<form::ChartForm> frmChart_;
    Ref<form::SubForm> frmBathBuild_;  // the build window, which opens again when the placing ends
    Ref<velto::framework::component::VfPopupMessageComponent> popup_;
    Ref<game::BulletinBoard> bulletinBoard_;

    Ref<TouchGuide> touchGuide_() const;
    void SetTouchGuide(const Ref<TouchGuide>& guide);

    static bool IsTopForm(const FormBase& form);
    static bool Push(const Ref<FormBase>& form);  // above the one that runs now
    static bool RemoveAllMenuForms();
    static bool AbortDialog(const String& text);  // a red toast; true, for handlers to return
    static bool LackMoney(int64_t amount, const String& text = nullptr);
    static bool LackPoint(int64_t amount, const String& text = nullptr);

    // ---- The two worlds (Worlds.cpp)

    Ref<WorldComponent> world_;  // the airport; null without a game
    Ref<WorldComponent> worldChart_;
    Array<Ints> apronParts_;  // for each frame of the apron and each of its layers: the part to draw, or -1

    map::GameMap& map_();  // throws without a game
    chart::ChartMap& chart_();
    void LoadChart();  // with the part of the world that is open; the old one is disposed of before
    static String GetCharFile();  // its map file
    void RemoveHuman(game::Human& human);

    static Point GetIsometric(int32_t xi, int32_t yi);
    static Point GetIsometric(int32_t xi, int32_t yi, const velto::framework::map::VfMap& map);
    static Point GetCellCenter(int32_t xi, int32_t yi, int32_t ofsx = 0, int32_t ofsy = 0);
    static Location GetCellLocation(int32_t x, int32_t y);

    // ---- Money, research points and the books (Money.cpp)

    static constexpr int32_t REPORTTERM_MONTH = 0, REPORTTERM_YEAR = 1, REPORTTERM_END = 2;
    static constexpr int32_t REPORTTYPE_IN = 0, REPORTTYPE_OUT = 1, REPORTTYPE_END = 2;
    // REPORT_CUSTOMER counts visitors, not money.
    static constexpr int32_t REPORT_SHOP = 0, REPORT_FACILITY = 1, REPORT_LANDING_FEE = 2, REPORT_TICKET = 3,
                             REPORT_MAINTENANCE = 4, REPORT_QUEST = 5, REPORT_ETC = 6, REPORT_CUSTOMER = 7,
                             REPORT_END = 8;
    static const std::array<std::u16string_view, REPORT_END> REPORTTEXT;
    static constexpr int32_t REPORTFLAG_IN = 1, REPORTFLAG_OUT = 2;  // on which pages a category is shown
    static const std::array<int32_t, REPORT_END> REPORTFLAGS;

    using Report = std::array<std::array<int64_t, REPORT_END>, REPORTTYPE_END>;
    std::array<Report, REPORTTERM_END> recordReports_{};
    List<game::DayReport> dayReports_;  // the oldest first

    Ref<game::DayReport> dayReport_() const;  // today's; null without one

    // None of these refuses: who spends money must ask CheckMoney or CheckPoint first. They return the new
    // balance.
    int64_t AddMoney(int64_t amount, int32_t category);
    int64_t SubMoney(int64_t amount, int32_t category);
    static int64_t AddPoint(int64_t amount);
    static int64_t SubPoint(int64_t amount);
    static bool CheckMoney(int64_t price);
    static bool CheckPoint(int64_t points);
    void AddReport(int32_t type, int32_t category, int32_t amount);
    int32_t GetTotalUpkeep();

    static int64_t GetHighScore();
    static void SetHighScore(int64_t score);
    static int64_t GetNetHighScore();
    static void SetNetHighScore(int64_t score);
    static int64_t GetMoneyHighScore();
    static void SetMoneyHighScore(int64_t score);
    static void RaiseMoneyHighScore();  // to this airport's money, if that is more
    static int64_t GettMoneyNetHighScore();
    static void SettMoneyNetHighScore(int64_t score);

    // ---- The story (Events.cpp)

    // Bits of SaveData::FLAG_…
    static bool Check(int32_t bits);  // any of them
    static void On(int32_t bits);
    static void Off(int32_t bits);

    // Without a text, the script gets the airport's name. If a character is given, it is the one that speaks.
    static void ExecEvent(int32_t id, const String& text = nullptr, const Ints& argi = nullptr,
                          int32_t delay = 0);
    static void ExecEvent(const data::Character& chara, int32_t id, const String& text = nullptr,
                          const Ints& argi = nullptr, int32_t delay = 0);
    // Runs the event only if it hasn't run before.
    static void TryExecEvent(int32_t id, const String& text = nullptr, const Ints& argi = nullptr,
                             int32_t delay = 0);
    static void TryExecEvent(const data::Character& chara, int32_t id, const String& text = nullptr,
                             const Ints& argi = nullptr, int32_t delay = 0);
    static bool CheckAlreadyEvent(int32_t id);
    static bool CheckAlreadyEvent(int32_t id1, int32_t id2);  // one of them
    static bool CheckRunningEvent(int32_t id);
    static void KillEvent(int32_t id);

    static void ExecuteScript(const data::Character& chara, const Ref<ScriptData>& script,
                              const String& text = nullptr, const Ints& argi = nullptr, int32_t line = 0,
                              int32_t delay = 0);
    static void ExecuteScript(const Ref<ScriptData>& script, const String& text = nullptr,
                              const Ints& argi = nullptr, int32_t line = 0, int32_t delay = 0);
    static void ExecuteScript(const Ints& code, const String& text = nullptr, const Ints& argi = nullptr,
                              int32_t delay = 0);

    // ---- Sound, by the ids of R::Sound (Sound.cpp)

    // Repeats without end and replaces other music; if it plays already, it goes on.
    static void PlayBgm(int32_t id);
    static void PlaySe(int32_t id);
    static void PlayJingle(int32_t id);  // the music waits for it; -1 ends it
    static void StopPropellerSound();
    static void ApplySoundLevels();  // those of the player's settings
    int32_t GetMainBGM() const;

    // ---- Dates and seasons (Calendar.cpp). A month of the calendar is one day at the airport.

    static constexpr int32_t FRAME_TIME = 20'000;  // what one step adds to the clock
    static constexpr int32_t HOUR_SECOND = 9;      // an hour in the player's seconds
    static constexpr int32_t ENDING_YEAR = 10, GW_MONTH = 5;
    static constexpr int32_t ADVERTISE_MONTH = 2, ADVERTISE_HOUR = 6;
    static constexpr int32_t SEASON_SPRING = 0, SEASON_SUMMER = 1, SEASON_AUTUMN = 2, SEASON_WINTER = 3;

    static main::GameCalender GetGameCalendar();
    static constexpr main::GameCalender GetGameCalendar(int64_t time) { return main::GameCalender(time); }
    static constexpr int64_t GetGameTime(int32_t year, int32_t month, int32_t hour, int32_t minute = 0,
                                         int32_t second = 0, int32_t milisecond = 0) {
        return main::GameCalender(year, month, hour, minute, second, milisecond).GetTimeInMillis();
    }
    static int32_t GetSeason();
    static int32_t GetSeason(int32_t month);
    static bool CheckGW();                                                // the holidays
    static bool CheckTimeZone(int32_t time, int32_t start, int32_t end);  // the span may go over midnight
    // Whether the clock has passed that moment since `oldTime`.
    static bool CheckTime(int64_t oldTime, int32_t year, int32_t month, int32_t hour);
    // Whether the moment is past.
    static bool CheckOverTime(int64_t, int32_t year, int32_t month, int32_t hour);
    // Like CheckTime, for the next time after `oldTime` at which that month and hour come, whatever the year.
    static bool CheckTimeMonth(int64_t oldTime, int32_t month, int32_t hour, int32_t minute);

    static int32_t FrameToMilliSecond(int32_t frames);
    static int32_t DateToTime(int32_t year, int32_t month, int32_t day, int32_t time);
    static int32_t DateToDays(int32_t year, int32_t month, int32_t week);
    static int64_t GetBuildSkipTime(int64_t time);

    // ---- What happens as time goes by (Clock.cpp)

    void ProgressTime(int32_t add);

    // ---- Customers (Customers.cpp; Appearance.cpp lets them in)

    List<game::Visitor> visitors_;
    int64_t lastBoomCustomer_ = 0;

    // Null if nobody can come now. Without a character or a reservation, one of the neighbours is chosen by
    // chance.
    Ref<game::Human> AppearCustomer(data::Character* chara, const Ref<game::Reserver>& reserver, bool gate,
                                    bool forceGuest);
    Ref<game::Human> AppearCustomer(const Ref<game::Reserver>& reserver, bool gate);
    Ref<game::Human> AppearCustomer(data::Character* chara, bool gate = false, bool forceGuest = false);
    // Makes somebody appear at an entrance, even if the street is crowded, who will certainly come in.
    Ref<game::Human> AppearGuest(data::Character* chara) { return AppearCustomer(chara, true, true); }
    void AddVisitor(int32_t eventId);
    void AddVisitor(int32_t charaId, int32_t eventId);
    void SetCharaHumans();

    List<game::Human> GetGroupHumans(const game::Human& human);  // the others of its group
    Ref<game::Human> SearchHuman(const data::Character& chara);
    Ref<game::Human> GetWorkshopHuman2(const map::Building& building);
    int32_t GetGuests();
    int32_t GetGuestNum();
    int32_t GetStayNum();
    void GetRoomInfo(int32_t& needs, int32_t& total);

    // ---- Who has stayed (Logs.cpp)

    static constexpr int32_t LOG_TIME = 0, LOG_CHARA = 1, LOG_TYPE = 2, LOG_ARG = 3, LOG_END = 4;
    static constexpr int32_t LOGTYPE_CHECKIN = 0, LOGTYPE_CHECKOUT = 1, LOGTYPE_CONTINUE = 2,
                             LOGTYPE_MONTH = 3;
    static constexpr int32_t LOGMAX = 60;

    std::vector<std::array<int32_t, LOG_END>> lodgingLog_;
    List<game::HotelRecord> hotelLog_;  // a ledger for each of the last days, the oldest first

    void AddLodgingLog(int32_t charaId, int32_t type, int32_t arg);
    void NextHotelLog();

    // ---- Flights (Timetables.cpp; the other airlines' day: DailyFlights.cpp; ours: RegularFlights.cpp)

    static constexpr int32_t LANDINGSLOT_MAX = 3;

    List<game::TimeTable> depatureTimeTable_, arriveTimeTable_;
    Ref<game::FlightSchedule> flightSchedule_;
    Ints landingSlot_;  // the airline of each, or -1
    Ints landingSlotColor_;

    void MakeTimeTable();
    void MakeRegularTimeTable();
    // Adds an arrival at `time`, or now for -1. Without an airline, one is chosen by chance.
    Ref<game::TimeTable> AddFlightPlan(data::AirlineData* airline, int64_t time = -1);
    Ref<game::TimeTable> AddInvitePlan(data::QuestData& quest, int64_t time = -1);
    void UpdateFlightNo();
    // The aircraft's first flight that isn't cancelled, or null.
    Ref<game::TimeTable> GetTimeTable(const Ref<game::Airplane>& plane, game::TimeTableTypes type,
                                      bool onlyAfter = false) const;
    // The same, but only among flights that are still to come.
    Ref<game::TimeTable> GetNextFlight(const Ref<game::Airplane>& plane, game::TimeTableTypes type) const {
        return GetTimeTable(plane, type, true);
    }
    List<game::TimeTable> GetTimeTables(const Ref<game::Airplane>& plane) const;
    void RemoveDepatureTimeTable(const Ref<game::Airplane>& plane, bool force = false);
    void RemoveArriveTimeTable(const Ref<game::Airplane>& plane);

    // ---- Who will come today: to fly (Bookings.cpp, Reservations.cpp)
    // or for a visit (Guests.cpp, GuestCars.cpp)

    List<game::Reserver> reservers_;

    void MakeReservers();
    void UpdateReserver();
    static int32_t GetPassengersNum(data::CityData& city);

    void MakeGuestReservers();
    void MakeGuestCars(bool temporary);
    Ref<game::Reserver> AddReserver(int32_t charaId, int64_t time, bool gate, int32_t vehicleId);
    static int32_t GetGuestCustomerDemand(int32_t month);
    static int32_t GetGuestInRatio();
    static float GetGuestInHour();

    // ---- Our aircraft and their hangars (Fleet.cpp)

    List<game::Airplane> airplanes_;  // the sold ones too

    Ref<game::Airplane> RegistAirplane(data::AirplaneData& model, data::AirlineData& owner);
    void UpdateAirplanes();
    List<game::Airplane> GetAirplanes() const;  // that aren't sold
    int32_t GetAirplanesNum(bool includeDelivery = false) const;
    int32_t GetAirplaneMax();
    Ref<game::Airplane> GetAirplane(int64_t id) const;
    Ref<game::Human> GetAirplaneObject(const Ref<game::Airplane>& airplane);
    Ref<game::Human> GetAirplaneObject(int64_t id);
    Ref<game::Human> GetAirplaneObject(const Ref<game::TimeTable>& plan);
    Ref<game::Airplane> GetHangarPlane(const map::Building& hangar) const;
    // With `withLabo`, one hangar stays free for each model that the laboratories are working on.
    List<map::Building> GetVacantHangars(bool withLabo = false);
    bool HasHangarForAnother();       // beside those for all that are to come
    static bool IsPurchasePending();  // an aircraft is paid for or developed, and isn't here yet
    List<map::Building> GetVacantSpots();

    // ---- Aircraft and ships that come in (Arrivals.cpp; Runways.cpp)

    List<map::RunwayTemplate> runwayTemplate_;

    Ref<game::Human> AppearPlane(const Ref<game::TimeTable>& plan, map::RunWay& runway);
    Ref<game::Human> BuyAirplane(int32_t planeId);  // null while there is no runway for it
    void AppearShip();
    void UsingOffRunway(const game::Human& plane, int32_t wait);
    bool CheckRunwayConnect(const map::RunWay& runway, const Ref<map::Building>& building);
    bool CheckRunwayConnect(const map::RunWay& runway, const List<map::Building>& buildings);
    static List<map::RunwayTemplate> LoadRunwayMap(const String& folder, const String& file);

    // ---- Other airlines' aircraft on the chart (ChartPlanes.cpp)

    static constexpr int64_t ADDMAPPLANE_INTERVAL = 1'200'000;  // at least, between two on one route

    List<game::MapPlane> mapPlanes_;

    void AddMapPlane(const game::TimeTable& plan);
    void AddMapPlane(data::CityData& fromCity, data::CityData& toCity);
    void UpdateMapPlanes();

    // ---- Tours (Tours.cpp)

    List<game::Tourism> tours_;

    Ref<game::Tourism> MakeTour(const Ref<game::Airplane>& plane);
    void UpdateTour();
    int32_t GetTourViewHeight() const;
    static data::QuestData* GetTourPlane(const Ref<game::Airplane>& plane);

    // ---- The weather (Weather.cpp; Precipitation.cpp draws it)

    enum class Weathers { Sunny, Rain, Snow };
    struct Ripple {
        int32_t x = 0, y = 0;  // from the cell's GetIsometric
        int32_t frame = 0;     // waits while it is negative; a picture lasts two
        int32_t kind = 0;
        int32_t seb = 0;  // of R::Game
    };
    Array<Array<std::optional<Ripple>>> rippleMap_;  // [yi][xi]

    static Weathers GetWeather();
    void ChangeWeather(Weathers weather);  // bad weather costs flights and guests
    void ShowWeather();                    // only ripples and lights, as for a game that was loaded
    static bool CheckLighting();
    void ResetRipple(int32_t xi, int32_t yi);
    void DrawWeather(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height, Weathers weather,
                     int32_t frame);

    // ---- How good the airport is (Standing.cpp)

    void UpdatePopularity();
    static int32_t GetPopularity();
    int32_t GetAirportMood();
    static int32_t GetAirportGrade();  // 1 to 3
    static bool IsRankMax();
    static bool CheckAllOpendCity();

    // ---- The yearly examination (Exams.cpp)

    enum class Exams { None = -1, Meal, Shop, Facility, Service };
    static constexpr int32_t EXAM_NUM = 4, EXAM_POINT_MAX = 500, EXAM_MONTH = 12, EXAM_RANK_MAX = 10;
    static const std::array<std::u16string_view, EXAM_NUM> EXAM_NAMES;
    static const std::array<velto::teskel::type::Color, EXAM_NUM> EXAM_COLORS;
    static constexpr int32_t RANKP_STAR = 0, RANKP_SCORE = 1;
    static const std::array<std::array<int32_t, 2>, EXAM_RANK_MAX> RANKING_RANK_PARAM;
    static const std::array<int32_t, EXAM_RANK_MAX> RANKING_RANK_PRIZE;

    struct ExamRow {
        int32_t model, points;
    };
    struct ExamSheet {
        std::array<std::vector<ExamRow>, EXAM_NUM> rows;
        std::array<int32_t, EXAM_NUM> points{};
        int32_t total = 0;
    };
    std::vector<ExamRow> GetExamPoints(Exams exam);  // the best first
    ExamSheet GetExamPoints();

    // ---- What finished facilities allow, and the laboratories' work (Facilities.cpp)

    std::vector<Ints> analyzeItems_;  // item, steps done; the laboratory holds the same array
    std::vector<Ints> upgradeParts_;  // part, level, steps done

    int32_t GetResearchNum() const;
    int32_t GetResearchMax();
    void SetLaboResearch(map::building::LaboTypes type, int32_t id);
    void SetLaboResearch(map::building::LaboTypes type, const Ints& job);
    int32_t GetSlotNum();  // the last landing slot needs the tower
    std::span<int32_t> OpenSlots() { return landingSlot_.Span(0, GetSlotNum()); }
    int32_t GetArrivalCounters();
    int32_t GetBeltConveyors();
    int32_t GetImmigrationCounters();
    static constexpr int32_t GetIdleCarpenter() { return 0; }
    static constexpr int32_t GetShrineLevel() { return 1; }

    // ---- Requests and fairs (Quests.cpp)

    static constexpr int32_t FAIRGAUGE_MONTH = 6, FAIRGAUGE_POPULARITY = 3;  // what a day and a point add

    Ref<game::Fair> fair_;  // that is announced or held

    int32_t UpdateQuest();
    static data::QuestData* GetChallengeQuest();
    static int32_t GetShowChallengeQuestId();
    static constexpr int32_t GetInvestMax() { return 2; }
    static int32_t GetInvestNum();
    // The one that ends first.
    static int32_t GetChallengeInvestQuestId(int32_t& count, int32_t excluded = -1);
    void AddFairGauge(int32_t value);
    void UpdateFairGauge();
    static constexpr int32_t GetFairGaugeMax() { return 100; }

    // ---- The shop (Shop.cpp); special sales and presents (Offers.cpp); what the player has (Stock.cpp)

    enum class RandomItems { Point, Money, Material, Plants };
    static constexpr int32_t SPECIALSALE_NUM = 3;
    static constexpr std::array SPECIALSALE_MONTH{3, 9};

    List<DataPack> specialSales_;  // the first argument of each is its price

    void UpdateShopArrival();
    bool ArrivalGoods(bool drop, bool notice);
    static int32_t GetShopArrival();
    static int32_t GetShopItemNum();
    static int32_t GetLandTicketSaleNum();
    static constexpr int32_t GetLandTicketSaleMax() { return 16; }

    static int64_t NextSpecialSale();
    void MakeSpecialSale();
    void EndSpecialSale();  // the pedlar leaves for half a year
    static Ref<DataPack> MakeGiftItem(const data::ItemData& box);
    static data::ItemData* GetRandomItems(int32_t quantity, bool satisfaction, bool includeSeeds);

    List<game::Parts> GetOwnedParts(bool includeFitted);
    Array<Ints> GetPartsNum(bool includeFitted);  // [part][level - 1]
    List<DataPack> GetUpgradePartsList(int32_t threshold);
    Array<Ref<game::Parts>> GetEquipParts(const data::ChipModel& model);  // null when there are none
    static int32_t GetStock();
    static int32_t GetStockTotal(const Ints& stock);
    static constexpr int32_t GetAllStock(int32_t /*itemId*/) { return 0; }
    static Ints GetAllStock();

    // ---- Pictures (Pictures.cpp; TopBar.cpp)

    static void LoadSeasonResource();
    static void LoadGradeResource();
    static const Ref<Seb>& GetOwner();  // the player's portrait
    static void DrawNew(Graphics& g, float x, float y, int32_t anchor, float scale);
    static std::array<int32_t, 4> GetBRectSeb(Seb& seb, int32_t x, int32_t y, int32_t frame);

    static void DrawTopBar(Graphics& g);
    static int32_t GetTopBarHeight();
    static bool IsSideSensorHousing();

    // ---- Odds and ends (Helpers.cpp)

    static std::array<int32_t, 2> RotatePoint(int32_t x, int32_t y, int32_t direction);
    // The first asks whether the point lies inside, not on the edge; the second whether two rectangles at
    // least touch.
    static bool ColRect(int32_t x, int32_t y, int32_t left, int32_t top, int32_t right, int32_t bottom);
    static bool ColRect(int32_t left1, int32_t top1, int32_t right1, int32_t bottom1, int32_t left2,
                        int32_t top2, int32_t right2, int32_t bottom2);
    static String CommaSeparate(int64_t value);
    // Breaks the line at blank number n, counted from 0.
    static String GetInsertTopSpaceNewLine(const String& text, int32_t n);
    static Ints IntegerVectorToIntAry(const std::vector<int32_t>& values);
    static int32_t SearchInteger(const Ints& values, int32_t key);
    static data::ChipModel& ConvertRotateModel(data::ChipModel& model) { return model; }
    static String GetHttpErrorText();

private:
    Ref<map::GameMap> _map_;
    Ref<chart::ChartMap> _chart_;
};

}  // namespace tarnwick::ui
