/*
 * Turns a list of passes into one text with commas between them, empty if there are none.
 */
#include "match/PassInfos.h"

#include "util/Format.h"

namespace game {

std::string JoinPasses(const std::vector<PassInfo>& passes) {
    std::string text;
    for (const PassInfo& pass : passes)
        text += (text.empty() ? "" : ",") + Format("[PassInfo from {0} to {1}]", pass.From, pass.To);
    return text;
}

}  // namespace game
