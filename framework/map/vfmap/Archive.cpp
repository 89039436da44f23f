// A map as its folder's archive has it: the first of a new game.
#include <algorithm>

#include "base/Finally.h"
#include "base/common/ver/ToolVersions.h"
#include "base/java/lang/JInteger.h"
#include "base/java/lang/JString.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/pack/JarInflater.h"
#include "framework/map/CellArea.h"
#include "framework/map/Records.h"
#include "framework/map/VfFloor.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/data/ModelCore.h"

namespace tarnwick::velto::framework::map {
namespace {

using data::MapFolder;

// Splits the text and lets `read` make one element of each part, in order. The element type is
// what `read` returns, so nested calls give nested arrays.
template <class Read>
auto ReadParts(const String& text, char16_t separator, Read read) {
    const std::vector<String> parts = text.Split(separator);
    Array<decltype(read(text))> result(static_cast<int32_t>(parts.size()));
    std::ranges::transform(parts, result.begin(), read);
    return result;
}

Array<int32_t> ReadPair(const String& item) {
    const std::vector<String> fields = item.Split(u',');
    // Trims first, since the text is split at line feeds alone and a CR LF line end would leave
    // its CR on the last number. Fields after the second are ignored.
    const auto number = [&](int32_t i) { return java::lang::JInteger::ParseInt(At(fields, i).Trim()); };
    return Array<int32_t>::Of({number(0), number(1)});
}

// A model larger than one cell counts even without the Building flag. A layer without a model
// doesn't.
bool IsBuiltOnLoad(const Layer& layer) {
    const Ref<data::ModelCore>& model = layer.Core();
    return model &&
           (model->Check(data::ModelFlags::Building) || model->size_.Width * model->size_.Height > 1);
}

}  // namespace

void VfMap::Load(const String& folder, const String& file) try {
    folder_ = folder;
    file_ = file;
    // Build looks at these flags: while isLoading_ is set it keeps the file's frames instead of
    // drawing random ones, and until isLoaded_ is set it reports no changes.
    isLoading_ = isUpdating_ = true;
    isLoaded_ = isSetuped_ = false;
    const Finally done([&] { isLoading_ = isUpdating_ = false; });

    JarInflater archive = MapFolder::OpenArchive(folder);
    ReadFolder(MapFolder::Of(folder), archive);
    if (const auto stream = common::ver::ToolVersions::MapEditor().OpenRead(archive, file)) {
        ReadBody(*stream);
    } else {
        throw IOException(u"no map " + file + u" in " + folder);
    }
    RaiseBuildings();
    lot_.Clear();
    // Merging looks at neighbours, so it waits until the buildings stand.
    for (VfMapChip* chip : cells_) {
        chip->Merge();
        chip->UpdateNeighborCost();
    }
    OnMerged(Bounds());
    OnInitialLoad();
    OnLoaded();
    isLoaded_ = true;
    warningSetup_ = false;
    // Runs with isLoaded_ already true but isLoading_ still set, as `done` acts only when the
    // function is left.
    Setup(0);
} catch (const std::exception& error) {
    teskel::util::Log::Info(error);
    throw;
}

// Both a new game and a saved one come through here. A save then reads its own settings over those
// of the archive, so the archive has to come first.
void VfMap::ReadFolder(MapFolder& folder, JarInflater& archive) {
    Empty();
    home_ = &folder;
    folder.LoadOnce(archive);
    setting_ = New<data::MapSetting>();
    setting_->Load(archive);
    OnSettingLoaded();
}

void VfMap::ReadBody(InputStream& stream) {
    const Size size = ReadCellSize(stream);
    stages_.resize(CheckCount(stream, StreamUtil::ReadByte(stream), sizeof(int32_t)));
    for (auto& stage : stages_) {
        stage = MakeStage();
        stage->Load(stream);
    }
    // Checks the number of cells before a floor is made for them.
    CheckCount(stream, size.Width * size.Height, 1);
    floors_ = {MakeFloor()};
    floors_[0]->Init(*this, 0, size.Width, size.Height);
    // The chips follow each other in the stream without coordinates, so the order of CellsOf has
    // to be that of the file.
    for (const auto [x, y] : CellsOf({0, 0, size.Width, size.Height}))
        floors_[0]->AddChip(x, y).Load(stream);
    TakeFirstFloor();
}

// The file has each building as the top layer of its anchor.
void VfMap::RaiseBuildings() {
    struct Site {
        int32_t Xi, Yi, ModelId, Frame;  // frame -1: the model chooses
    };
    // Collected first and built afterwards, because building changes the chips over which the
    // first loop runs.
    std::vector<Site> grounds, sites;
    for (VfMapChip* chip : cells_) {
        if (chip->Length() == 0 || !IsBuiltOnLoad(chip->Item(0))) continue;
        sites.push_back({chip->Xi(), chip->Yi(), chip->ModelId(), chip->Frame()});
        chip->PopLayer();
        // Only a chip left without a layer gets the default ground; -1 means none is needed or the
        // map has none.
        const int32_t ground = chip->Length() == 0 ? GetDefaultGround(chip->Xi(), chip->Yi()) : -1;
        if (ground != -1) grounds.push_back({chip->Xi(), chip->Yi(), ground, -1});
    }
    // Grounds go before buildings, so that these find their cells filled. Grounds run backwards,
    // sites forwards: grounds a, b and sites A, B are built as b, a, A, B.
    sites.insert(sites.begin(), grounds.rbegin(), grounds.rend());
    for (const auto [xi, yi, modelId, frame] : sites) {
        if (frame == -1) {
            BuildAtOnce(modelId, xi, yi);
        } else {
            BuildAtOnce(modelId, xi, yi, frame);
        }
    }
}

// The result is indexed by line, part, pair and number. The line "1,2&3,4@5,6" gives two parts:
// the first has the pairs 1,2 and 3,4, the second has 5,6.
Array<Array<Array<Array<int32_t>>>> VfMap::LoadText(const String& folder, const String& file) try {
    const Bytes bytes = MapFolder::OpenArchive(folder).GetData(file);
    if (bytes.IsNull()) throw IOException(u"no text " + file + u" in " + folder);
    return ReadParts(java::lang::JString::New(bytes), u'\n', [](const String& line) {
        return ReadParts(line, u'@', [](const String& part) { return ReadParts(part, u'&', ReadPair); });
    });
} catch (const std::exception& error) {
    teskel::util::Log::Info(error);
    throw;
}

}  // namespace tarnwick::velto::framework::map
