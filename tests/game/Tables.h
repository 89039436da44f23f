// The content's tables as they were loaded. Tests change prices, flags and scripts in the records; a new game
// puts back only what no table fills.
#pragma once

#include "framework/data/BaseData.h"
#include "framework/data/DataManager.h"

namespace tarnwick {

class Tables {
    using BaseData = velto::framework::data::BaseData;

public:
    Tables() {
        for (auto* recordClass : velto::framework::data::DataManager::Classes()) {
            for (BaseData* record : recordClass->Present()) {
                for (const FieldInfo* field : recordClass->GetLoadFields())
                    cells_.emplace_back(field->Type(), field->Address(*record));
                heads_.push_back({record, record->name_, record->sort_, record->flag_});
            }
        }
    }

    void Restore() const {
        for (const Cell& cell : cells_)
            cell.Restore();
        for (const Head& head : heads_) {
            head.record->name_ = head.name;
            head.record->sort_ = head.sort;
            head.record->flag_ = head.flag;
        }
    }

private:
    // A field of a record, or an element of its array.
    class Cell {
    public:
        Cell(const TypeInfo& type, void* at) : type_(type), at_(at), value_(type.Get(at)) {
            if (type.Kind != TypeKind::Array) return;
            for (int32_t i = 0; i < type.Elements->Length(at); i++)
                elements_.emplace_back(*type.Element, type.Elements->At(at, i));
        }
        void Restore() const {
            type_.Set(at_, value_);
            for (const Cell& element : elements_)
                element.Restore();
        }

    private:
        const TypeInfo& type_;
        void* at_;
        Value value_;
        std::vector<Cell> elements_;
    };
    struct Head {
        BaseData* record;
        String name;
        int32_t sort;
        int64_t flag;
    };

    std::vector<Cell> cells_;
    std::vector<Head> heads_;
};

}  // namespace tarnwick
