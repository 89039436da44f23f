// The cities of list1_, one on each page: their figures and who lives there. Home shows everybody.
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/text/Language.h"
#include "game/data/people/Character.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Travel.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form::city_info {
namespace {

using namespace travel;
using data::Character;
using velto::teskel::util::Language;

constexpr int32_t kLine = 16, kFirstValues = 130, kSecondCaptions = 150, kNameFont = 7;

// The page number is the index into list1_, which holds city ids. The list must therefore have at
// least one entry, and page_ must stay within it.
CityData& ShownCity(const SubForm& w) {
    return CityData::Get(w.list1_[w.page_]);
}

void Update(SubForm& w) {
    // Turning comes first, so that a selection in the same update opens the residents of the city
    // now on the page.
    TurnWithArrows(w.page_, w.list1_.Length());
    if (Selects()) {
        const auto residents = New<SubForm>(SubForm::TYPE_CUSTOMER_LIST);
        // Passes the address of the entry that ShownCity refers to, not of a copy. It is set
        // before the push, so the new window has its city when it is handed over.
        residents->city_ = &ShownCity(w);
        w.Push(residents);
    } else if (Soft::MODORU) {
        w.Close();
    }
}

bool IsGerman() {
    return Language::GetLanguage() == Language::Languages::German;
}

void DrawFigure(Graphics& g, int32_t x, int32_t y, const Character& chara) {
    constexpr int32_t kStranger = 1;
    // Returns before anything of the character is used, so one not yet found shows only as the
    // unknown figure.
    if (!IsFound(chara)) return R::Game::Unknown()->Draw(g, x, y, kStranger, -1);
    const bool hasOwnPicture = chara.talk_ != -1;  // which shows its back in the other pose
    ui::AppDraw::DrawChara(g, x, y, hasOwnPicture ? R::Body::STAND_D : R::Body::STAND_R, 0, chara);
}

// Breaks a long name into two lines. A Japanese name has no blanks, so it is broken in the middle. In
// languages with short words, the first line gets two of them.
String InTwoLines(const Character& chara, const String& name, int32_t room) {
    if (SubForm::Jp()) {
        // The first line gets as many characters as fit at 7 each, or half the name if that is
        // more. With a room of 38, which fits 5, a name of 8 is split 5 and 3, and one of 12 is
        // split 6 and 6.
        const int32_t first = std::max(room / kNameFont, (name.Length() + 1) / 2);
        return name.Substring(0, first) + u"<br>" + name.Substring(first);
    }
    const bool keepsTwo = !HasLongWords() || (IsGerman() && chara.id_ == Character::ID_LONG_NAME);
    const String lines = AppData::GetInsertTopSpaceNewLine(name, keepsTwo ? 1 : 0);
    // If the name comes back unchanged, the first attempt found no place to break, so it is tried
    // again with 0. A name without any break stays on one line.
    return lines != name ? lines : AppData::GetInsertTopSpaceNewLine(name, 0);
}

void DrawResident(Graphics& g, int32_t x, int32_t ground, int32_t room, const Character& chara) {
    constexpr int32_t kSecondLine = 6;
    DrawFigure(g, x, ground, chara);
    // Must be set before the name is measured, as its width depends on the font.
    const auto tiny = pushed::FontSize(g, kNameFont);
    if (!IsFound(chara)) return g.DrawString(u"???", x, ground + 4, kAround, Graphics::GRAY);

    const String name = NameAtHome(chara);
    const String lines = g.StringWidth(name) <= room ? name : InTwoLines(chara, name, room);
    // A second line pushes the number below it down by 6. Outside Japanese the name itself also
    // moves down by a third of that, 2.
    const int32_t lower = lines == name ? 0 : kSecondLine;
    DrawFitted(g, lines, x, ground + 4 + (SubForm::Jp() ? 0 : lower / 3), room, kAround, kInk);
    const auto small = pushed::Scale(g, 0.8f);
    DrawDigits(g, chara.repeater_, x, ground + 13 + lower, kAround);
}

void DrawResidents(Graphics& g, int32_t ground, const CityData& city) {
    constexpr int32_t kRoom = 198;
    const int32_t count = city.charas_.Length();
    // The figures move closer together when there are many: 4 stand 40 apart, but 6 only 198 / 6 =
    // 33. The max avoids dividing by zero for a city without residents.
    const int32_t spacing = std::min(HasLongWords() ? 45 : 40, kRoom / std::max(count, 1));
    // The row is centred on kMiddle: three figures 40 apart stand at -40, 0 and 40 from it. An id
    // without a character leaves its place empty, as i still counts it.
    for (int32_t i = 0; i < count; i++)
        if (const Character* chara = Character::Find(city.charas_[i]))
            DrawResident(g, kMiddle + spacing * i - spacing * (count - 1) / 2, ground,
                         spacing + (HasLongWords() ? 2 : -2), *chara);
}

void DrawAbroad(Graphics& g, const WindowInfo& window, const CityData& city) {
    const int32_t left = window.Box.Left + 10, right = window.Area.Right(), y = window.Area.Y;
    // The population is kept in units of ten thousand, which the 万 added below makes up for.
    // German groups its digits with a point.
    const String myriads = SubForm::Comma(city.population_, IsGerman() ? u'.' : u',');
    g.SetColor(kInk);
    DrawCaptionIn(g, u"総人口", left, y, 50);
    g.DrawString(SubForm::LT(u"<0>万", myriads), kFirstValues, y, kFromRight);
    DrawCaption(g, u"観光", kSecondCaptions, y);
    g.DrawString(city.GetTourismPopularity(), right, y, kFromRight);
    DrawCaption(g, u"友好度", left, y + kLine);
    g.DrawString(String::Of(FriendshipPercent(city)) + u"%", kFirstValues, y + kLine, kFromRight);
    DrawCaption(g, u"距離", kSecondCaptions, y + kLine);
    g.DrawText(city.GetDistanceText(), right - 22, y + kLine, 22, kFromRight);
    DrawResidents(g, y + 57, city);
}

// In up to three rows, the back ones first.
void DrawCrowd(Graphics& g, int32_t ground) {
    constexpr int32_t kRows = 3, kWidth = 160, kRowStep = 10;
    // Rounds a third of the residents up, but puts at least 8 in a row. 30 residents make three
    // rows of 10, while 12 make one of 8 and one of 4.
    const int32_t count = std::ssize(Character::residents_), inRow = std::max((count + kRows - 1) / kRows, 8);
    // Counting down draws the back rows first, so that the front ones cover them.
    for (int32_t i = count - 1; i >= 0; i--) {
        // Each row further back moves 10 up and 10 to the left. With 8 in a row, resident 9 is in
        // row 1 and column 1, so its x is 60 + 20 - 10 = 70.
        const int32_t back = kRowStep * (i / inRow);
        DrawFigure(g, 60 + kWidth / inRow * (i % inRow) - back, ground - back, *Character::residents_[i]);
    }
}

void DrawHome(Graphics& g, const WindowInfo& window, const CityData& home) {
    const int32_t left = window.Box.Left + 10, y = window.Area.Y;
    // Only found residents count in the two figures, while the crowd below includes the others as
    // unknown figures.
    const auto found = FoundResidents(home);
    int64_t fans = 0;
    for (const Character* resident : found)
        fans += resident->repeater_;
    DrawCaption(g, u"見つけた住民", left, y);
    g.DrawString(SubForm::LT(u"<0>人", std::ssize(found)), kFirstValues, y, kFromRight, kInk);
    DrawCaption(g, u"合計人気", left, y + kLine);
    DrawDigits(g, fans, kFirstValues, y + kLine, kFromRight);
    DrawCrowd(g, window.Box.Bottom - 41);
}

void DrawDescription(Graphics& g, const WindowInfo& window, const CityData& city) {
    const auto& box = window.Box;
    // The smaller margin gives the text 8 more in width where words are long.
    const int32_t margin = HasLongWords() ? 2 : 6;
    DrawRule(g, window, box.Bottom - 36, 1);
    velto::teskel::ui::TextLayout::Draw(g, city.explain_, box.Left + margin, box.Bottom - 30,
                                        box.Width() - 2 * margin, 24, kHeadingBlue, 4, 0);
}

void Draw(const SubForm& w, Graphics& g) {
    const bool isWide = HasLongWords();
    const WindowInfo window = Window::Draw2(
        &g, w.LT(u"都市情報"),
        {.wider = isWide ? 20 : 0, .side = isWide ? -4 : 0, .page = w.page_, .pages = w.list1_.Length()});
    const CityData& city = ShownCity(w);
    DrawCityHeading(g, window, city, city.name_, kInk);
    {
        // The block ends the life of this object before the command in the footer is drawn, so the
        // small font is limited to the figures and the description.
        const auto small = pushed::FontSize(g, kRowFont);
        (city.id_ == CityData::ID_MY ? DrawHome : DrawAbroad)(g, window, city);
        DrawDescription(g, window, city);
    }
    g.SetColor(Graphics::BLACK);
    window.DrawCommand(w.LT(u"住民の詳細"), kMiddle, window.Footer.Y);
}

}  // namespace

// There is no prepare step: the window keeps no State, and its figures are read from the data at
// each drawing.
extern constexpr WindowKind kWindow{.update = Update, .draw = Draw};

}  // namespace tarnwick::form::city_info
