#include "qel/gameplay/home/view/SystemPromptWidget.h"

#include "qel/base/Events.h"
#include "qel/gameplay/home/model/SystemPrompts.h"

namespace qel {

SystemPromptWidget::SystemPromptWidget(Client& client, Node& view) : BaseWidget(client, view) {
  onTap(view, [this] { openLink(_link); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &SystemPromptWidget::refresh);
  every(10, [this] { refresh(); });
  refresh();
}

void SystemPromptWidget::refresh() {
  const std::vector<SystemPrompt> prompts = currentPrompts(world());
  setVisible(!prompts.empty());
  if (prompts.empty()) return;
  _link = prompts.front().link;
  setText("text", prompts.front().text);
}

}  // namespace qel
