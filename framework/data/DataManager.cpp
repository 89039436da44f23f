#include "framework/data/DataManager.h"

#include "base/common/cfg/Config.h"
#include "base/teskel/ui/text/TextTable.h"
#include "base/teskel/util/pack/JarInflater.h"
#include "base/teskel/util/reflection/BaseTypes.h"
#include "framework/data/BaseData.h"
#include "framework/data/IChipModel.h"
#include "framework/map/VfBuildingExtension.h"
#include "framework/map/data/ModelCore.h"

namespace tarnwick::velto::framework::data {

using teskel::util::JarInflater;

namespace {

void CheckBins(const std::vector<RecordClass*>& classes) {
    for (auto later = classes.begin(); later != classes.end(); ++later) {
        const int32_t bin = (*later)->Format().BinId;
        for (auto earlier = classes.begin(); bin != DataFormat::kNoBin && earlier != later; ++earlier) {
            if ((*earlier)->Format().BinId != bin) continue;
            throw DataException((*earlier)->Name() + u" と " + (*later)->Name() +
                                u" に同じ保存先が設定されています。");
        }
    }
}

void MakeCores(const RecordClass& recordClass) {
    std::vector<Ref<map::data::ModelCore>> cores;
    String folder;
    for (const Ref<BaseData>& record : recordClass.Data()) {
        auto* model = dynamic_cast<IChipModel*>(record.Get());
        cores.push_back(model ? model->MakeCore() : nullptr);
        if (model && folder.IsNull()) folder = cores.back()->folder_;
    }
    if (!folder.IsNull()) map::data::ModelCore::Data(folder) = std::move(cores);
}

}  // namespace

void DataManager::Init() {
    std::vector<RecordClass*> classes;
    for (const TypeInfo* type : Types::All())
        if (type->Is(BaseData::Type()) && type->Create) classes.push_back(&RecordClass::Of(*type));
    Init(std::move(classes));
}

void DataManager::Init(std::vector<RecordClass*> classes) {
    teskel::util::RegisterBaseTypes();  // saves name the types of their fields
    if (common::cfg::Config::DEBUG) CheckBins(classes);
    dataTypes_ = std::move(classes);
}

void DataManager::LoadAllData(const Bytes& archive) {
    JarInflater jar(archive);
    LoadAllData(jar);
}

void DataManager::LoadAllData(JarInflater& archive) {
    for (RecordClass* recordClass : dataTypes_) {
        const String& file = recordClass->Format().File;
        if (file.IsNullOrEmpty()) continue;
        recordClass->LoadAll(archive, file);
        MakeCores(*recordClass);
    }
    map::VfBuildingExtension::Bind();
    teskel::ui::TextTable::Load(archive);
    for (const RecordClass* recordClass : dataTypes_)
        recordClass->OnLoadAll();
    for (RecordClass* recordClass : dataTypes_)
        recordClass->UpdateInitialValues();
}

void DataManager::NewGame() {
    // All records are put back before the first hook runs, because it may set up other records.
    for (RecordClass* recordClass : dataTypes_) {
        recordClass->RemoveAdded();
        if (!AutoValueInitialize) continue;
        for (BaseData* record : recordClass->Present())
            record->SetInitialValues();
    }
    for (const RecordClass* recordClass : dataTypes_)
        for (BaseData* record : recordClass->Present())
            record->NewGame();
}

RecordClass* DataManager::OwnerOf(int32_t binId) {
    for (RecordClass* recordClass : dataTypes_)
        if (recordClass->Format().BinId == binId) return recordClass;
    return nullptr;
}

void DataManager::DeserializeAll(const Array<Bytes>& bins) {
    for (RecordClass* recordClass : dataTypes_) {
        const int32_t bin = recordClass->Format().BinId;
        if (bin != DataFormat::kNoBin) recordClass->DeserializeAll(bins[bin]);
    }
}

}  // namespace tarnwick::velto::framework::data
