#include "qel/gameplay/home/view/SystemPromptWidget.h"

#include "qel/base/Events.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/home/model/SystemPrompts.h"

namespace qel {

SystemPromptWidget::SystemPromptWidget(Client& client, Node& view) : BaseWidget(client, view) {
  onTap(view, [this] { openLink(_link); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &SystemPromptWidget::refresh);
  every(10, [this] { refresh(); });
  refresh();
}

void SystemPromptWidget::refresh() {
  _link.clear();
  for (const SystemPrompt& prompt : currentPrompts(world())) {
    const auto route = Route::fromLink(prompt.link);
    if (!route || !client().views().find(route->view)) continue;  // the table knows modes that nobody has built yet
    _link = prompt.link;
    setText("text", prompt.text);
    break;
  }
  setVisible(!_link.empty());
}

}  // namespace qel
