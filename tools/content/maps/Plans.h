// Reads the plans that lie beside the pictures of facilities: where one walks, stays and queues, walls,
// moving parts, and how pieces join. content/README.md tells what a plan can say.
#pragma once

#include <set>

#include "framework/map/ViewMode.h"
#include "framework/map/data/ChipStructure.h"
#include "framework/map/data/MergeChipSet.h"
#include "tools/content/maps/Models.h"

namespace tarnwick::content {

class PlanReader {
public:
    PlanReader(const Models& models, const chips::ViewMode& view) : models_(models), view_(view) {}

    void Read(Source source);

    const std::map<int32_t, Ref<chips::data::ChipStructure>>& Structures() const { return structures_; }
    const std::vector<Ref<chips::data::MergeChipSet>>& MergeSets() const { return mergeSets_; }

private:
    using FrameSet = chips::data::FrameSet;
    using NodeType = chips::data::NodeType;

    void RunLine();
    void BeginModel();
    void EndModel();
    void ReadPassing() { structure_->Passing = true; }
    void ReadPriority() { structure_->InPriority = true; }
    void ReadCapacity();
    void ReadBlind();
    void ReadJoin();

    void BeginFrames();
    void ReadRoutes();
    void ReadEnter();
    void ReadSides();
    void ReadHeight();
    void ReadGroups();
    void ReadObstacles();
    void ReadStay() { ReadNode(NodeType::Usage); }
    void ReadWait() { ReadNode(NodeType::Queue); }
    void ReadQueue();
    void ReadObject();

    void ReadNode(NodeType type);
    int32_t ReadGroup(bool mayBegin);
    chips::Rect ReadCells();
    int32_t CheckedFrame(int32_t frame) const;
    chips::Grid<char> ReadLettersOf(const chips::Size& size);
    FrameSet& Set() { return structure_->Frames.back(); }

    const Models& models_;
    chips::ViewMode view_;
    std::map<int32_t, Ref<chips::data::ChipStructure>> structures_;
    std::vector<Ref<chips::data::MergeChipSet>> mergeSets_;

    // Of the plan being read.
    Source* source_ = nullptr;
    Source::Place head_{};
    std::vector<const Model*> family_;
    Ref<chips::data::ChipStructure> structure_;
    Ref<chips::data::MergeChipSet> mergeSet_;
    std::set<int32_t> ownFrames_;  // that have a set of their own
};

}  // namespace tarnwick::content
