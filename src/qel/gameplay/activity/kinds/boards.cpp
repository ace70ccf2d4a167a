#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/ResourceDoubleActivity.h"

namespace qel {
namespace {

/// The popup that describes an activity. If the activity's row has a link, a button opens it.
class GameBoardActivityMediator : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;
  void enterWithData(const OpenActivity& data);
};

void GameBoardActivityMediator::enterWithData(const OpenActivity& data) {
  if (!begin(data)) return;
  const Value& settings = activity()->getActivityConfig();
  if (settings.has("name")) setText("main.title", text(settings["name"].text()));
  const auto day = [](std::int64_t ms) { return TimeUtil::localDate(dates::kMoment, ms / 1000); };
  setText("main.when",
          text("ActivityCommon_UI03") + ": " + day(activity()->getStartTime()) + " – " + day(activity()->getEndTime()));
  std::string lines;
  for (const Value& line : settings["desc"].items()) lines += (lines.empty() ? "" : "\n") + text(line.text());
  child("main.lines").setVisible(!lines.empty());
  setText("main.lines", lines);
  view().child<Sprite>("main.picture").setPicture(Pictures::icon(activity()->getIcon(), 190));
  child("main.twice").setVisible(dynamic_cast<const ResourceDoubleActivity*>(activity()) != nullptr);
  child("main.btn_go").setVisible(settings.has("link"));
  onTap("main.btn_go", [this, link = settings["link"].text()] {
    close();
    openLink(link);
  });
}

}  // namespace

namespace kinds {

void boards(Client& client) {
  client.views().add<GameBoardActivityMediator>(kGameBoardActivityView, "asset/ui/GameBoardActivityView.csb",
                                                {"Act_Double"});
}

}  // namespace kinds
}  // namespace qel
