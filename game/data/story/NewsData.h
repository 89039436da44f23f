// An article of the newspaper.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class NewsData : public BaseDataOf<NewsData> {
public:
#define FIELDS "game/data/story/NewsData.def"
#include "game/data/Members.inc"
};

}  // namespace tarnwick::data
