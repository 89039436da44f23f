// The body of an aircraft has a picture for each colour, by day and by night. The list of the folder names
// only one of them; the others are found by their file names.
#include "base/java/lang/JInteger.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/util/text/StringUtil.h"
#include "game/R.h"
#include "game/data/flights/AirplaneData.h"

namespace tarnwick::data {

using velto::teskel::type::Location;
using velto::teskel::ui::Image;
using velto::teskel::ui::Sprite;
using velto::teskel::util::JarInflater;
using velto::teskel::util::StringUtil;

// The order is that of the colour numbers, and COLORFILES must keep the same one.
const std::array<String, AirplaneData::COLOR_END> AirplaneData::COLORNAMES{
    u"レッド", u"ブルー", u"イエロー", u"グリーン", u"白", u"特殊A", u"特殊B", u"特殊C", u"特殊D", u"特殊E"};
// The part of a file name that stands for the colour, placed after the first underscore.
const std::array<String, AirplaneData::COLOR_END> AirplaneData::COLORFILES{u"r",  u"b",  u"y",  u"g",  u"w",
                                                                           u"x1", u"x2", u"x3", u"x4", u"x5"};
Texts AirplaneData::imgList_;
Array<Array<Ref<AirplaneData::Image>>> AirplaneData::airplaneImage_, AirplaneData::airplaneLampImage_;

namespace {

// Numbers from 0 to 199 are accepted, and ReadImageList throws for any other.
constexpr int32_t kListedImages = 200;
constexpr int32_t kBodyImages = 100;  // the first of them; the others are parts that all colours share

// Each line holds a number, a tab and a file name. The number becomes the index, so the lines may
// come in any order, and a later line replaces an earlier one with the same number. Numbers that
// are not listed keep their initial entry.
Texts ReadImageList(const JarInflater& folder) {
    const Bytes list = folder.GetData(u"img.inf");
    if (list.IsNull()) throw IOException(u"there is no list of pictures");
    const Texts files(kListedImages);
    for (const String& line : StringUtil::Split(StringUtil::GetString(list), u"\n", true)) {
        const Texts parts = StringUtil::Split(line, u"\t");
        const int32_t slot = java::lang::JInteger::ParseInt(parts[0]);
        if (slot < 0 || slot >= kListedImages)
            throw IOException(u"no picture can have the number " + parts[0]);
        files[slot] = parts[1];
    }
    return files;
}

// A missing file gives null and not an exception, since not each colour or night picture has to
// exist. Only the list itself is required.
Ref<Image> LoadIfThere(const JarInflater& folder, const String& file) {
    const Bytes data = folder.GetData(file);
    return data.IsNull() ? nullptr : Image::Load(data);
}

}  // namespace

void AirplaneData::LoadImages(const JarInflater& folder) {
    // The list must be read first, because GetImageFile looks up names in it.
    imgList_ = ReadImageList(folder);
    airplaneImage_ = Array<Array<Ref<Image>>>(R::Airplane::seb().Length());
    airplaneLampImage_ = Array<Array<Ref<Image>>>(airplaneImage_.Length());
    for (const AirplaneData& model : data()) {
        const int32_t colors = model.Check(FLAG_COLOR) ? COLOR_END : 1;
        Array<Ref<Image>>&day = airplaneImage_[model.image_], &night = airplaneLampImage_[model.image_];
        // Models with the same image_ share one entry, so it is loaded again only if this model
        // needs more colours than it has. A plain model first makes an entry of 1; a model with
        // FLAG_COLOR then replaces it with one of COLOR_END. The other way round, the plain model
        // uses column 0 of the longer entry.
        if (!day.IsNull() && day.Length() >= colors) continue;
        day = Array<Ref<Image>>(colors);
        night = Array<Ref<Image>>(colors);
        for (int32_t color = 0; color < colors; color++) {
            day[color] = LoadIfThere(folder, model.GetImageFile(color, false));
            night[color] = LoadIfThere(folder, model.GetImageFile(color, true));
        }
    }
}

// A model without FLAG_COLOR has a single column, so the colour asked for is ignored. The row is
// the sprite set.
Location AirplaneData::GetImageIndex(int32_t color) const {
    return {Check(FLAG_COLOR) ? color : 0, image_};
}

// LoadImages must have run, and for a model with FLAG_COLOR the colour must lie below COLOR_END.
const Ref<Image>& AirplaneData::GetImage(int32_t color) const {
    const Location at = GetImageIndex(color);
    return airplaneImage_[at.Yi][at.Xi];
}

const Ref<Image>& AirplaneData::GetLampImage(int32_t color) const {
    const Location at = GetImageIndex(color);
    return airplaneLampImage_[at.Yi][at.Xi];
}

// For example, "dc9_b.png" in the list also stands for "dc9_r.png" and "dc9_r_l.png".
String AirplaneData::GetImageFile(int32_t color, bool lamp) const {
    const std::vector<Sprite> layers = R::Airplane::seb()[image_]->GetSprites(0);
    // The first sprite with a texture number from 0 to 99 is taken as the body; parts from 100
    // upwards are passed over.
    const auto body =
        std::ranges::find_if(layers, [](const Sprite& s) { return s.TexId >= 0 && s.TexId < kBodyImages; });
    if (body == layers.end()) throw IOException(u"the set " + String::Of(image_) + u" has no body");
    const String listed = imgList_[body->TexId].Trim();
    const String night = lamp ? String(u"_l") : String(u"");
    // Only the text before the first underscore is kept, so the base name itself must not contain
    // one. The at() throws for a colour outside the table, also for a negative one, which turns
    // into a huge index.
    if (Check(FLAG_COLOR))
        return listed.Split(u'_')[0] + u"_" + COLORFILES.at(static_cast<size_t>(color)) + night + u".png";
    // Such a model uses the listed file for day and night alike, so its lamp picture is the same
    // picture.
    if (Check(FLAG_HELI)) return listed;
    // The night mark goes in before the first dot, so "jet.png" becomes "jet_l.png".
    const int32_t dot = listed.IndexOf(u'.');
    return listed.Substring(0, dot) + night + listed.Substring(dot);
}

}  // namespace tarnwick::data
