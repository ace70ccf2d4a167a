#include "qel/gameplay/home/view/SystemPromptWidget.h"

#include "engine/Stage.h"
#include "qel/base/Events.h"
#include "qel/gameplay/home/model/SystemPrompts.h"

namespace qel {

SystemPromptWidget::SystemPromptWidget(Client& client, Node& view) : BaseWidget(client, view) {
  onTap(view, [this] { openLink(_link); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &SystemPromptWidget::refresh);
  // Checks each second, so that a prompt disappears as soon as its mode closes, also after the device was asleep.
  every(1, [this] {
    constexpr int kSecondsEach = 10;
    if (++_seconds % kSecondsEach == 0) ++_index;
    refresh();
  });
  refresh();
}

void SystemPromptWidget::refresh() {
  // A finger on the prompt means what the player has read there.
  if (client().stage().isTouched(view())) return;
  const std::vector<SystemPrompt> prompts = currentPrompts(world());
  setVisible(!prompts.empty());
  if (prompts.empty()) return;
  const SystemPrompt& prompt = prompts[_index % prompts.size()];
  _link = prompt.link;
  setText("text", prompt.text);
}

}  // namespace qel
