/*
 * Turns the current rate of an environment into a short label, which is hidden while the rate is 1
 * or less. The constructor settles the colour and the text key, draws once, and then lets two
 * events repeat the drawing unless the data forbids it.
 */
#include "qel/gameplay/common/ResourceDoubleWidget.h"

#include "common/Number.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "qel/base/Events.h"
#include "qel/gameplay/activity/model/ResourceDoubleActivity.h"

namespace qel {

ResourceDoubleWidget::ResourceDoubleWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _data(std::move(data)) {
  const bool red = _data.iconType == ResourceDoubleIconType::kRed;
  // The usual key is written into `_data` because refresh() reads it from there each time.
  if (_data.textId.empty()) _data.textId = red ? "Activity_Xianshi_Hong_2" : "Activity_Xianshi_Huang_2";
  view.as<Panel>().setLook(red ? "tag" : "plum");
  label("text").setStyle(Skin::text(red ? "number small" : "number small gold"));
  refresh();
  if (_data.notAutoRefresh) return;
  mapEvent(EVT_REDPOINT_REFRESH, &ResourceDoubleWidget::refresh);
  mapEvent(EVT_RESOURCEDOUBLE_REFRESH, &ResourceDoubleWidget::refresh);
}

void ResourceDoubleWidget::refresh() {
  const double rate = resourceRate(world(), _data.environment);
  setVisible(rate > 1);
  setText("text", text(_data.textId, Value::map({{"factor", numberText(rate)}})));
}

}  // namespace qel
