// People. The layers of a pose name no images but roles: head, dressed body, thing in hand. Each character
// fills them with its own.
#include "base/teskel/util/diagnostics/Log.h"
#include "game/R.h"
#include "game/data/people/Character.h"
#include "game/map/human/Gadget.h"
#include "game/ui/AppDraw.h"
#include "game/ui/BodySet.h"
#include "game/ui/draw/Layers.h"

namespace tarnwick::ui {

using namespace draw;
using data::Character;
using map::human::Gadget;
using velto::teskel::util::Log;
using Costumes = game::Human::Costumes;

namespace {

// The roles. Other numbers below kBody are images in the folder that are the same for everybody.
constexpr int32_t kHead = 0, kHeld = 3, kBody = 100;
constexpr int32_t kByGender = 200;       // a man's image, followed by a woman's
constexpr int32_t kByOtherGender = 800;  // the same pairs in the other order

constexpr int32_t kPackBehind = 30, kPackInFront = 50;  // the first of their images in R::Bag
constexpr int32_t kChildShorter = 4;                    // in a portrait

// Lives for one drawing call only: it refers to the character and the gadget without owning them.
struct Figure {
    const Character& chara;
    int32_t sebId;
    Costumes costume;
    const Gadget* gadget;

    bool IsChildsPortrait() const {
        return sebId == R::Body::BUSTUP && chara.physique_ == Character::Physiques::Child;
    }

    // The ranges are open at the top, so the highest is tested first. Role 204 gives 204 for a man
    // and 205 for a woman. From 800 on, the lowest bit of the role is dropped and the gender
    // chooses within the pair. Roles from 100 to 199 all give the same image, the character's own
    // body, dressed or naked.
    int32_t BodyImage(int32_t role) const {
        if (role >= kByOtherGender) return (role & ~1) + (chara.gender_ + 1) % 2;
        if (role >= kByGender) return role + (chara.gender_ == Character::GENDER_FEMALE ? 1 : 0);
        return role >= kBody ? kBody + chara.bodies_[costume == Costumes::Naked ? 1 : 0] : role;
    }

    void DrawHead(Graphics& g, float x, float y, Sprite layer) const {
        // -1 stands for no head.
        if (chara.head_ == -1) return;
        // The layer is a copy, so the pose itself stays as it is. In a child's portrait the head
        // goes up by 4 more, and DrawBody() starts 4 rows further down in the image, which lifts
        // the body by the same amount. The two have to change together, or head and body come
        // apart.
        layer.Y -= chara.height_ + (IsChildsPortrait() ? kChildShorter : 0);
        DrawLayer(g, R::Head::img()[chara.head_], x, y, layer);
    }

    void DrawHeld(Graphics& g, float x, float y, const Sprite& layer) const {
        if (!gadget || gadget->item_ == -1) return;
        if (gadget->case_ != -1) {
            // The plate has a layout of its own, made for the place where Gadget_ has its sprite.
            // It is moved by as much as this pose's layer differs from that place: with 10 there
            // and 13 here, by 3. It is drawn before the item, so that the item lies on it.
            const Sprite usual = R::Gadget::Gadget_()->GetSprite(0, 0);
            Sprite plate = R::Gadget::Plate()->GetSprite(gadget->case_, 0);
            plate.X += layer.X - usual.X;
            plate.Y += layer.Y - usual.Y;
            DrawLayer(g, R::Gadget::img()[plate.TexId], x, y, plate);
        }
        DrawLayer(g, R::Gadget::img()[gadget->item_], x, y, layer);
    }

    void DrawBody(Graphics& g, float x, float y, Sprite layer) const {
        const int32_t index = BodyImage(layer.TexId);
        const Ref<Image>& image = R::Body::img()[index];
        // Role and index are written down before the drawing is tried, so that the log tells which
        // image a pose asked for in vain.
        if (!image) Log::Info(String::Of(layer.TexId) + u"," + String::Of(index));
        if (layer.TexId >= kBody && IsChildsPortrait()) layer.V += kChildShorter;
        DrawLayer(g, image, x, y, layer);
    }

    void Draw(Graphics& g, float x, float y, int32_t frame, int32_t backpack) const {
        const Seb& pose = *R::Body::seb()[sebId];
        // Goes through the layers of one frame from the first to the last; later ones cover
        // earlier ones.
        const auto forLayers = [&](const auto& draw) {
            for (int32_t layer = 0; layer < pose.GetLayersNum(); layer++)
                draw(pose.GetSprite(frame, layer));
        };
        // The pack has no layer of its own in the pose. It takes the place and cut of each body
        // layer, so it follows the body's movement. Backpack 4 uses images 34 and 54; number 20
        // would already run into the images for the front.
        const auto drawPack = [&](int32_t firstImage) {
            if (backpack == -1 || costume != Costumes::Plain) return;
            forLayers([&](const Sprite& layer) {
                if (layer.TexId >= kBody) DrawLayer(g, R::Bag::img()[firstImage + backpack], x, y, layer);
            });
        };
        // A marker sets the depth for the layers that come after it, so its place in the pose
        // matters. The pack behind is drawn before any marker, at the context's own depth, and the
        // pack in front at the depth of the last one. The old depth returns when this object goes,
        // after both.
        MarkedDepth depth(g);
        drawPack(kPackBehind);
        forLayers([&](const Sprite& layer) {
            if (layer.TexId == Sprite::TEXID_HIDERECT)
                depth.Follow(x, y, layer);
            else if (layer.TexId == kHead)
                DrawHead(g, x, y, layer);
            else if (layer.TexId == kHeld)
                DrawHeld(g, x, y, layer);
            else if (layer.TexId > 0)
                DrawBody(g, x, y, layer);
        });
        drawPack(kPackInFront);
    }
};

// The pose of R::Resident that stands for one of R::Body; -1 for none.
int32_t ResidentPose(int32_t sebId) {
    // Only the portrait and the poses of the standing group have a counterpart. For the rest,
    // DrawChara() goes on and draws a resident like other people.
    if (sebId == R::Body::BUSTUP) return R::Resident::BUSTUP;
    if (!BodySet::CheckGroup(sebId, R::Body::STAND_U)) return -1;
    return sebId == R::Body::STAND_D || sebId == R::Body::STAND_L ? R::Resident::TALK : R::Resident::TALK_U;
}

// Draws the members in place of the group's own character, all with the same pose, costume and
// gadget. They go through DrawChara() again, so a member can be a resident or a group itself, but
// a group must not lead back to itself, or the calls never end. Of more than three members, the
// first three are shown; the third comes last and stands in front.
void DrawGroup(Graphics& g, float x, float y, int32_t frame, const Figure& group) {
    const auto draw = [&](int32_t member, float dx, float dy) {
        AppDraw::DrawChara(g, x + dx, y + dy, group.sebId, frame, Character::Get(group.chara.group_[member]),
                           group.costume, group.gadget);
    };
    if (group.chara.group_.Length() == 2) {
        draw(0, -6, 0);
        draw(1, 5, 0);
    } else if (group.chara.group_.Length() > 2) {
        draw(0, -8, -1);
        draw(1, 7, -1);
        draw(2, group.sebId == R::Body::BUSTUP ? -2 : 1, 0);
    }
}

}  // namespace

void AppDraw::DrawChara(Graphics& g, float x, float y, int32_t sebId, int32_t frame,
                        const game::Human& human) {
    DrawChara(g, x, y, sebId, frame, human, human.costume_);
}

void AppDraw::DrawChara(Graphics& g, float x, float y, int32_t sebId, int32_t frame, const game::Human& human,
                        Costumes costume) {
    // For a human with a group, its first character stands for all, but gadget and backpack are
    // still the human's own.
    const Character& shown =
        human.groupChara_.empty() ? human.Character() : *human.groupChara_.front().chara_;
    DrawChara(g, x, y, sebId, frame, shown, costume, &human.gadget_, human.backpack_);
}

void AppDraw::DrawChara(Graphics& g, float x, float y, int32_t sebId, int32_t frame, const Character& chara,
                        Costumes costume, const Gadget* gadget, int32_t backpack) try {
    // Residents are tried first. Their images are complete, so costume, gadget and backpack have
    // no effect on them, and the position loses its fraction.
    const int32_t pose = chara.talk_ == -1 ? -1 : ResidentPose(sebId);
    if (pose != -1) return DrawResident(g, ToInt(x), ToInt(y), pose, frame, chara);
    const Figure figure{chara, sebId, costume, gadget};
    if (chara.group_.Length() > 0) return DrawGroup(g, x, y, frame, figure);
    figure.Draw(g, x, y, frame, backpack);
} catch (const std::exception&) {
    // Names the character whose images or pose caused the failure, then lets the exception go on.
    // In a group the member is logged first and the group after it, as each call passes here.
    Log::Info(u"DrawChara:" + chara.name_);
    throw;
}

void AppDraw::DrawResident(Graphics& g, int32_t x, int32_t y, int32_t seb, int32_t frame, int32_t id) {
    // The id chooses one image for all layers of the pose.
    DrawSeb(g, x, y, *R::Resident::seb()[seb], R::Resident::img()[id], frame);
}

void AppDraw::DrawResident(Graphics& g, int32_t x, int32_t y, int32_t seb, int32_t frame,
                           const Character& chara) {
    DrawResident(g, x, y, seb, frame, chara.talk_);
}

}  // namespace tarnwick::ui
