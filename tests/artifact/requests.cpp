/*
 * Lists sample requests for artifacts and hands them to HonestRequests with prepare, which writes
 * the artifacts that the bodies refer to. Their ids have to match that state.
 */
#include "protocol/artifact.h"

#include "protocol/develop.h"
#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::artifact;

// Artifact_1 has a raised point and an active soul, so both resets find something to undo.
// Artifact_2 is left out, because kUpArtifact asks for it.
void prepare(PlayerData& ann) {
  ann.set(protocol::develop::kDevelop + "artifacts",
          json(R"({"Artifact_1": {"stage": 2, "artiPoints": {"ArtiPoint_1_1": {"level": 1}},
          "artiSouls": {"ArtiSoul_1_1": 1}, "paid": {"IR_Gold": 2000},
          "artiLogs": {"ArtiLog_1_1": {"time": 1782000000}, "ArtiLog_1_2": {"time": 1782500000}}},
          "Artifact_3": {"stage": 1, "pointLvUpChoice": {"0": "ArtiPemiroa_3_1", "1": "ArtiPemiroa_3_4", "2": "ArtiPemiroa_3_8"}}, "Artifact_6": {"stage": 1}})"));
}

// ArtiSoul_1_2 is unlocked while ArtiSoul_1_1, which prepare has activated, is the one to be
// reset.
const HonestRequests kRequests(
    {
        {kUpArtifact, R"({"id": "Artifact_2"})"},
        {kUpArtifactPoint, R"({"id": "Artifact_1", "pointId": "ArtiPoint_1_1"})"},
        {kRsetArtifact, R"({"id": "Artifact_1"})"},
        {kUnlockSoul, R"({"id": "Artifact_1", "soulId": "ArtiSoul_1_2"})"},
        {kRsetSoul, R"({"id": "Artifact_1", "soulId": "ArtiSoul_1_1"})"},
        {kHistoryRewards, R"({"id": "Artifact_1"})"},
        {kArtiRewards, R"({"id": "Artifact_6", "rewardIds": ["Artifact_6_R1_0"]})"},
        {kUpArtifactIlvana, R"({"id": "Artifact_6", "actionId": "ArtiAction_6_1"})"},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
