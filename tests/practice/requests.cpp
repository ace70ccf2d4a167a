/*
 * Gives a sample body for each of five practice requests, with kRefused set on the finish alone.
 */
#include "protocol/practice.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::practice;

// The star and the firstPassReward of 1 stand at PM01P01, the point that the reward request names
// too.
void prepare(PlayerData& ann) { ann.set(pointPath("PM01", "PM01P01"), json(R"({"stars": 1, "firstPassReward": 1})")); }

const HonestRequests kRequests(
    {
        {kOpenPractice, "{}"},
        {kEnterPractice, R"({"pointId": "PM01P01"})"},
        {kFinishPractice, R"({"battle": 0, "resultData": {"result": 1, "opData": []}})", kRefused},
        {kGetPracticeReward, R"({"pointId": "PM01P01", "kind": "firstPassReward"})"},
        {kGetPracticeBest, R"({"pointId": "PM01P01"})"},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
