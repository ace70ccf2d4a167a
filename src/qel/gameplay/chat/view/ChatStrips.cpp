#include "qel/gameplay/chat/view/ChatStrips.h"

#include "engine/Layout.h"
#include "engine/LayoutRules.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/chat/view/ChatFlowWidget.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/home/api.h"

namespace qel {
namespace {

struct FlowPlace {
  const char* view;
  // Pixels from the screen's middle leftwards to the left edge of the passing lines, and from the top edge down.
  float x, y;
};
/// Full screens with free room near their upper edge.
constexpr FlowPlace kFlowPlaces[] = {
    {"stageView", 284, 90}, {"mythMainView", 464, 84}, {"recruitHeroView", -218, 62}, {"ArtifactListView", 296, 20}};

}  // namespace

ChatStrips::ChatStrips(Client& client) : Actor(client) { mapEvent(EVT_VIEW_SHOWN, &ChatStrips::onShown); }

void ChatStrips::onShown(const ViewShown& shown) {
  if (!SystemKeeper(world()).isUnlock("Chat_System")) return;
  QelAreaViewMediator* screen = client().scene().topView();
  if (!screen || screen->getViewName() != shown.view) return;
  if (shown.view == kHomeView.name) {
    if (!screen->view().find("chatMessage")) {
      // The unfolded strip also covers the things that can be found on the home screen.
      constexpr int kOverFinds = 51;
      showChatStrip(*screen, {.channelId = ChannelId::kHomeFilter}).setZ(kOverFinds);
    }
    return;
  }
  for (const FlowPlace& place : kFlowPlaces)
    if (shown.view == place.view && !screen->view().find(kChatFlow)) {
      Node& corner = screen->view().make<Node>();
      corner.setName(kChatFlow).setZ(1000);
      auto& flow = screen->addWidget<ChatFlowWidget>(corner);
      adjustLayout(flow.view());
      const Size size = flow.view().size();
      auto rules = std::make_shared<LayoutRules>();
      rules->top = place.y;
      rules->shift.x = size.width / 2 - place.x;
      corner.setLayoutRules(std::move(rules));
      corner.setSize(size);
      flow.start(ChannelId::kFlow);
    }
}

}  // namespace qel
