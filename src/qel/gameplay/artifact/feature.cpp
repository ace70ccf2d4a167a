/*
 * Ties the artifact screens into the client: it adds one entrance to the home screen and registers
 * a mediator with a layout file for each artifact view. The entrance opens the list view by the
 * key under which that view is registered further down, so the two must stay equal. Opening the
 * view and looking for something new are put into callbacks, which work with the state at the time
 * of the call and not with that of this setup.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/artifact/api.h"
#include "qel/gameplay/artifact/view/ArtifactAttrEffectMediator.h"
#include "qel/gameplay/artifact/view/ArtifactDevelopMediator.h"
#include "qel/gameplay/artifact/view/ArtifactIlvanaDevelopTipMediator.h"
#include "qel/gameplay/artifact/view/ArtifactListMediator.h"
#include "qel/gameplay/artifact/view/ArtifactLockMediator.h"
#include "qel/gameplay/artifact/view/ArtifactLogTipMediator.h"
#include "qel/gameplay/artifact/view/ArtifactRarityMediator.h"
#include "qel/gameplay/artifact/view/ArtifactRewardListTipMediator.h"
#include "qel/gameplay/artifact/view/ArtifactRsetMediator.h"
#include "qel/gameplay/artifact/view/ArtifactRsetResultMediator.h"
#include "qel/gameplay/artifact/view/ArtifactRuleTipMediator.h"
#include "qel/gameplay/artifact/view/ArtifactSoulMediator.h"
#include "qel/gameplay/artifact/view/UpArtifactPemiroaTipMediator.h"
#include "qel/gameplay/home/api.h"

namespace qel::features {

void artifact(Client& client) {
  // The callbacks hold client by reference, so it has to outlive the entrance. hasNew runs the red
  // point check anew at each call, so no result is stored here that could grow stale.
  client.get<HomeEntrances>().add({.id = "props",
                                   .place = HomeEntrance::Place::Bottom,
                                   .order = 50,
                                   .icon = "props",
                                   .name = "Artifact_Title",
                                   .unlock = "Artifact_System",
                                   .open = [&client] { client.open(Route::to(kArtifactListView)); },
                                   .hasNew = [&client] { return client.get<ArtifactSystem>().hasRedPoint(); },
                                   .subtitle = {}});
  ViewRegistry& views = client.views();
  // The list view gets the same unlock key as the entrance above. Change both together, or the
  // list and the way to it would depend on different unlocks.
  views.add<ArtifactListMediator>(kArtifactListView, "asset/ui/ArtifactListView.csb").unlock = "Artifact_System";
  views.add<ArtifactLockMediator>(kArtifactLockView, "asset/ui/ArtifactLockView.csb");
  views.add<ArtifactDevelopMediator>(kArtifactDevelopView, "asset/ui/ArtifactDevelopView.csb");
  // Fixed ids, shared by the views below that take a single artifact. They don't depend on what
  // the player owns.
  const OneArtifact sword{"Artifact_1"}, ring{"Artifact_3"}, fan{"Artifact_4"};
  views.add<ArtifactRewardListTipMediator>(kArtifactRewardListTipView, "asset/ui/ArtifactRewardListTipView.csb", sword);
  views.add<ArtifactAttrEffectMediator>(kArtifactAttrEffectView, "asset/ui/ArtifactAttrEffectView.csb", ring);
  views.add<ArtifactLogTipMediator>(kArtifactLogTipView, "asset/ui/ArtifactLogTipView.csb", sword);
  views.add<ArtifactIlvanaDevelopTipMediator>(kArtifactIlvanaDevelopTipView,
                                              "asset/ui/ArtifactIlvanaDevelopTipView.csb", fan);
  views.add<UpArtifactPemiroaTipMediator>(kUpArtifactPemiroaTipView, "asset/ui/UpArtifactPemiroaTipView.csb", ring);
  views.add<ArtifactSoulMediator>(kArtifactSoulView, "asset/ui/ArtifactSoulView.csb", sword);
  views.add<ArtifactRsetMediator>(kArtifactRsetView, "asset/ui/ArtifactRsetView.csb", {.id = "Artifact_1"});
  views.add<ArtifactRsetResultMediator>(kArtifactRsetResultView, "asset/ui/ArtifactRsetResultView.csb",
                                        {{{.code = "IR_ArtiUp", .amount = 320}, {.code = "IR_Gold", .amount = 48000}}});
  views.add<ArtifactRarityMediator>(kArtifactRarityView, "asset/ui/ArtifactRarityView.csb",
                                    {.heroId = "H012", .rare = 11, .combat = 8200});
  views.add<ArtifactRuleTipMediator>(kArtifactRuleTipView, "asset/ui/ArtifactRuleTipView.csb",
                                     {"Chances", {"60%: Flame", "40%: nothing"}});
}

}  // namespace qel::features
