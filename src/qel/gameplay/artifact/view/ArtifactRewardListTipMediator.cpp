/*
 * Lists the rewards that getOneGetRewards names, one cloned row for each, with a button that asks
 * ArtifactSystem for them. The tap just sends the request: the popup closes when
 * EVT_GETARTIFACT_REWARD arrives, and stays open until then.
 */
#include "qel/gameplay/artifact/view/ArtifactRewardListTipMediator.h"

#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

void ArtifactRewardListTipMediator::enterWithData(const OneArtifact& data) {
  auto& system = get<ArtifactSystem>();
  const Artifact* artifact = system.getArtifactById(data.artifactId);
  if (!artifact) return after(0, [this] { close(); });
  setText("main.desc", text("ArtifactRewardOnceGetTitle_Text", Value::map({{"artifact", artifact->getName()}})));
  Node& list = view().child<ScrollView>("main.listview").content();
  for (const ArtifactReward& reward : artifact->getOneGetRewards()) {
    Node& row = list.add(child("row").clone());
    const std::string stage = text("Artifact_Coat_" + std::to_string(reward.stage));
    // Both texts are given the same values. The rate decides which one is used, and 0 takes the
    // second.
    row.setVisible(true).child<Label>("desc").setText(text(reward.rate > 0 ? "Artifact_Text69" : "Artifact_CoatBegun",
                                                           Value::map({{"num", reward.rate}, {"stage", stage}})));
    get<IconFactory>().fill(row.child("icons"), RewardSystem(world()).getContent(reward.id), {.size = 62});
  }
  // The id is copied, since `data` is a reference that may be gone by the time of the tap.
  onTap("main.okbtn", [this, id = data.artifactId] { get<ArtifactSystem>().getHistoryRewards(id); });
  mapEvent<ArtifactRewards>(EVT_GETARTIFACT_REWARD, [this](const auto&) { close(); });
}

}  // namespace qel
