#include "qel/gameplay/common/ResourceDoubleWidget.h"

#include "common/Number.h"
#include "qel/base/Events.h"
#include "qel/gameplay/activity/model/ResourceDoubleActivity.h"

namespace qel {

ResourceDoubleWidget::ResourceDoubleWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _data(std::move(data)) {
  mapEvent(EVT_REDPOINT_REFRESH, &ResourceDoubleWidget::refresh);
  mapEvent(EVT_RESOURCEDOUBLE_REFRESH, &ResourceDoubleWidget::refresh);
  refresh();
}

void ResourceDoubleWidget::refresh() {
  const double rate = resourceRate(world(), _data.environment);
  setVisible(rate > 1);
  setText("text", text("Activity_Xianshi_Huang_2", Value::map({{"factor", numberText(rate)}})));
}

}  // namespace qel
