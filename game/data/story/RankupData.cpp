#include "game/data/story/RankupData.h"

#include <algorithm>

namespace tarnwick::data {

void RankupData::OnNewGame() {
    termsComplete_ = Bools(terms_.Length());
    state_ = Check(FLAG_INIT_FIND) ? STATE_FINDED : STATE_UNFINDED;
    if (Check(FLAG_INIT_FIND)) new_ = false;
}

// The table may have gained or lost a term since the save.
void RankupData::OnDeserialize(InputStream&) {
    const Bools stored = std::exchange(termsComplete_, Bools(terms_.Length()));
    if (!stored.IsNull())
        std::copy_n(stored.begin(), std::min(stored.Length(), terms_.Length()), termsComplete_.begin());
}

}  // namespace tarnwick::data
