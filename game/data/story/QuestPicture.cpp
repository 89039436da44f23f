// The small picture of a request: what is to be built, who is to come, or what it is about and who asks.
#include <algorithm>

#include "base/Number.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/data/ModelCore.h"
#include "game/R.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::data {

using velto::teskel::ui::Graphics;

namespace {

// Factors that turn the caller's scale into the drawing scale: at scale 1 a facility is drawn at
// 0.4 of its size, and figures and icons at 0.8.
constexpr float kModelScale = 0.4f, kFigureScale = 0.8f;

// The guard from pushed::Scale is held in a local, so the scale holds for the drawing below and
// ends with the method. Without a name it would end before anything is drawn.
void DrawModel(Graphics& g, const ChipModel& model, int32_t x, int32_t y, float scale) {
    // A ground tile goes along only if the model names one (-1 is none) and its core passes
    // CheckSpace for the current frame.
    const bool onGround = model.sampleGround_ != -1 && model.Core()->CheckSpace(model.frame_);
    const auto scaled = velto::teskel::ui::pushed::Scale(g, scale * kModelScale);
    model.Draw(g, x, y, 0, model.frame_, Game().map_(), Graphics::ANCHOR_CENTER,
               onGround ? &ChipModel::Get(model.sampleGround_) : nullptr);
}

void DrawStanding(Graphics& g, const Character& chara, float x, int32_t y, float scale) {
    const auto scaled = velto::teskel::ui::pushed::Scale(g, scale * kFigureScale);
    // Without a talk picture (-1) the figure is drawn by its standing body. That call takes x as a
    // fraction, while DrawResident gets it converted to a whole number.
    if (chara.talk_ == -1) return ui::AppDraw::DrawChara(g, x, y, R::Body::STAND_D, 0, chara);
    ui::AppDraw::DrawResident(g, ToInt(x), y, R::Resident::TALK, 0, chara);
}

void DrawParty(Graphics& g, const Ints2& members, int32_t x, int32_t y, int32_t width, float scale) {
    // Members stand 10 scaled pixels apart, or closer if the row would be wider than width - 6.
    // With 7 members, width 60 and scale 1 the step is min(10, 54 / 6) = 9. The max keeps a single
    // member from dividing by zero.
    const float step = std::min(10 * scale, (width - 6.0f) / std::max(members.Length() - 1, 1));
    // Centres the row on x: 7 members with step 9 reach from x - 27 to x + 27. For an empty party
    // the loop draws nothing.
    const float left = x - step * (members.Length() - 1) / 2;
    for (int32_t i = 0; i < members.Length(); i++)
        DrawStanding(g, Character::Get(members[i][TourData::kMember]), left + step * i, y, scale);
}

void DrawSubject(Graphics& g, int32_t icon, int32_t x, int32_t y, float scale) {
    const auto scaled = velto::teskel::ui::pushed::Scale(g, scale * kFigureScale);
    R::Game::IconQuest()->DrawAnchor(g, x, y, icon, Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
}

void DrawClient(Graphics& g, const Character& client, int32_t x, int32_t y, float scale) {
    const auto scaled = velto::teskel::ui::pushed::Scale(g, scale * kFigureScale);
    client.DrawBustup(g, x, y, 0);
}

}  // namespace

void QuestData::DrawImage(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height, float scale,
                          const velto::teskel::type::Point& offset) const {
    const int32_t left = x + offset.X, top = y + offset.Y;
    const int32_t centre = left + width / 2, bottom = top + height;
    if (type_ == Types::Build) {
        // A build request whose target isn't a ChipModel gets no picture.
        if (const ChipModel* model = GetConditionTarget<ChipModel>())
            DrawModel(g, *model, centre, bottom - ToInt(6 * scale), scale);
    } else if (type_ == Types::Invite) {
        DrawStanding(g, Guest(), centre, bottom - 3, scale);
    } else if (type_ == Types::Tour) {
        DrawParty(g, Tour().members_, centre, bottom - 3, width, scale);
    } else if (client_ != -1) {
        // The icon comes first, so the client, who stands at the right edge, covers it where they
        // overlap. Other kinds of request without a client (-1) stay blank.
        DrawSubject(g, icon_, centre - 5, top + height / 2 - 3, scale);
        DrawClient(g, Character::Get(client_), left + width - 4, bottom, scale);
    }
}

}  // namespace tarnwick::data
