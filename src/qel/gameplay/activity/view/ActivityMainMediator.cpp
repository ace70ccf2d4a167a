#include "qel/gameplay/activity/view/ActivityMainMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/Skin.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "qel/base/AlertView.h"
#include "qel/base/widgets/ScrollNavigate.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {

namespace {
// Pixels: where the first day stands, the width of a day, and the gap between the cloths of two activities.
constexpr float kFirstDay = 122, kDayWidth = 144, kGap = 14;
// Where a rope begins, how high a cloth is, and how far below the upper end of its rope a cloth hangs, in pixels.
constexpr float kRopeLeft = 140, kClothHeight = 94, kClothBelow = 28;
// Up to this number of ropes, the ropes share the whole height, and their clothes are taller.
constexpr int kTallRopes = 2;
// The height of the clothes when few ropes share the room, in pixels.
constexpr float kTallCloth = 140;
// Clothes that cover more days than this are wide. They show the state of the activity at their right end, and on tall
// ropes their text is larger.
constexpr int kDaysWide = 4;
// How far a sock's peg stands above the rope, in pixels.
constexpr float kPeg = 18;
// The height of the days' names, above the first rope.
constexpr float kDayNames = 448;
}  // namespace

void ActivityMainMediator::enterWithData() {
  showTopInfo(*this, text("Activity_Title"), {CurrencyIdKind::kActivity, CurrencyIdKind::kDiamond});
  bingArrowForScrollView(*this, view().child<ScrollView>("line.lines"), child("line.more"));
  mapEvent(EVT_ACTIVITY_REFRESH, &ActivityMainMediator::refresh);
  mapEvent(EVT_ACTIVITY_RESET, &ActivityMainMediator::refresh);
  every(1, [this] {
    if (idsWithRedPoint() != _shownRedPoints) refresh();
  });
  refresh();
}

std::vector<std::string> ActivityMainMediator::idsWithRedPoint() const {
  std::vector<std::string> ids;
  for (const BaseActivity* activity : _system.getActivityList().getAll())
    if (_system.hasRedPointForActivity(*activity)) ids.push_back(activity->getId());
  return ids;
}

void ActivityMainMediator::refresh() {
  _shownRedPoints = idsWithRedPoint();
  const auto& time = world().get<TimeUtil>();
  const int today = time.getWeek(time.now());
  Node& days = child("line.days");
  days.removeChildren();
  for (int day = 1; day <= WashingLine::kDays; ++day) {
    Node& sign = days.add(child(day == today ? "today" : "day").clone()).setVisible(true);
    sign.child<Label>("text").setText(text("Activity_Short" + std::to_string(day)));
    placeAt(sign, {kFirstDay + kDayWidth * static_cast<float>(day - 1), kDayNames});
  }
  child("line.light").setPosition(kFirstDay + kDayWidth * static_cast<float>(today - 1), 250);
  const auto clothes = WashingLine::arrange(world());
  int ropes = kTallRopes;
  for (const WashingLine::Cloth& cloth : clothes) ropes = std::max(ropes, cloth.line);
  Node& lines = view().child<ScrollView>("line.lines").content();
  lines.removeChildren();
  for (int rope = 1; rope <= ropes; ++rope)
    lines.add(child(ropes > kTallRopes ? "rope" : "tallRope").clone()).setVisible(true);
  for (const WashingLine::Cloth& cloth : clothes) addCloth(cloth);
  if (!clothes.empty()) hangSocks(clothes);
  child("line.nothing").setVisible(clothes.empty());
  showNotices();
  const bool waits = _system.hasRedPoint();
  setText("words.text", text(clothes.empty() ? "Activity_Empty" : waits ? "Activity_Waits" : "Activity_Words"));
}

/// Lists announcements (kInActivityAnnounce) beside the washing line.
void ActivityMainMediator::showNotices() {
  Node& notices = child("notices");
  notices.removeChildren();
  for (const BaseActivity* activity : _system.getActivityList().getAll()) {
    if (activity->getShowTab() != ActivityShowTab::kInActivityAnnounce || !activity->isOpen()) continue;
    Node& notice = notices.add(child("notice").clone());
    notice.setName(activity->getId()).setVisible(true);
    notice.as<Button>().setText(activity->getTitle());
    showTag(notice, activity->getTag());
    onTap(notice, [this, id = activity->getId()] { _system.tryEnter(id); });
  }
}

/// Hangs socks on the days without a cloth, as a decoration.
void ActivityMainMediator::hangSocks(const std::vector<WashingLine::Cloth>& clothes) {
  const auto& ropes = view().child<ScrollView>("line.lines").content().children();
  for (int line = 1; line <= static_cast<int>(ropes.size()); ++line)
    for (int day = 1; day <= WashingLine::kDays; ++day) {
      const auto covers = [line, day](const WashingLine::Cloth& cloth) {
        return cloth.line == line && cloth.firstDay <= day && day < cloth.firstDay + cloth.days;
      };
      if (std::ranges::any_of(clothes, covers)) continue;
      Node& rope = *ropes[static_cast<std::size_t>(line - 1)];
      Node& sock = rope.add(child("sock").clone()).setVisible(true);
      const bool odd = (line + day) % 2 != 0;
      if (odd) sock.child<Sprite>("picture").setPicture("washSockBlue");
      placeAt(sock, {kRopeLeft + kFirstDay + kDayWidth * static_cast<float>(day - 1),
                     rope.size().height - kClothBelow - sock.size().height / 2 + kPeg});
      sock.setRotation(odd ? 4.0f : -4.0f);
    }
}

void ActivityMainMediator::addCloth(const WashingLine::Cloth& cloth) {
  const auto& row = world().config().row<ActivityRow>(cloth.id);
  const BaseActivity* running = _system.getActivityById(cloth.id);
  const bool waits = running && _system.hasRedPointForActivity(*running);
  Node& rope = *view().child<ScrollView>("line.lines").content().children()[static_cast<std::size_t>(cloth.line - 1)];
  Node& node = rope.add(child(waits ? "ready" : "cloth").clone());
  const auto days = static_cast<float>(cloth.days);
  node.setVisible(true);
  node.setName(cloth.id);
  const bool tall = rope.size().height > kTallCloth;
  const float height = tall ? kTallCloth : kClothHeight;
  node.setSize({kDayWidth * days - kGap, height});
  placeAt(node, {kRopeLeft + kFirstDay + kDayWidth * (static_cast<float>(cloth.firstDay - 1) + (days - 1) / 2),
                 rope.size().height - kClothBelow - height / 2});
  const float icon = cloth.days == 1 ? 50.0f : tall ? 96.0f : 72.0f;
  node.child<Sprite>("paper.words.icon").setPicture(row.icon);
  node.child("paper.words.icon").setSize({icon, icon});
  if (tall && cloth.days > kDaysWide) {
    const Surface paper = waits ? Surface::Lit : Surface::Night;
    node.child<Label>("paper.words.texts.name").setStyle(Skin::text("heading left", paper));
    for (const char* line : {"paper.words.texts.desc", "paper.words.texts.state"})
      node.child<Label>(line).setStyle(Skin::text("text left", paper));
  }
  node.child("paper.words.texts.desc").setVisible(tall && cloth.days > 2);
  node.child<Label>("paper.words.texts.desc").setText(text(row.desc));
  node.child<Label>("paper.words.texts.name").setText(text(row.title));
  const ActivityWindow window = activityWindow(world(), cloth.id);
  const std::int64_t now = world().get<TimeUtil>().now();
  const auto left = static_cast<double>(window.finish - now);
  // Only whole days count, as on the activity's own page.
  const int daysLeft = static_cast<int>(left / TimeUtil::kDaySeconds);
  std::string state =
      text("Activity_From", Value::map({{"day", text("Activity_Day" + std::to_string(cloth.firstDay))}}));
  if (running && window.open <= now)
    state = daysLeft > 0 ? text("Activity_Left", Value::map({{"num", daysLeft}})) : text("Activity_Last");
  if (waits && _system.hasRewardToGet(*running)) state = text("Activity_Ready");
  // A wide cloth shows the state at its right end, which would be empty otherwise.
  const bool wide = cloth.days > kDaysWide;
  node.child("paper.words.texts.state").setVisible(!wide);
  node.child("paper.words.end").setVisible(wide);
  node.child<Label>(wide ? "paper.words.end.state" : "paper.words.texts.state").setText(state);
  showTag(node, row.tag);
  node.run(repeatForever(sequence({rotateBy(1.6f, 0.5f).eased(Ease::sine), rotateBy(1.6f, -0.5f).eased(Ease::sine)})));
  onTap(node, [this, id = cloth.id, state, running = running != nullptr] {
    if (running) return _system.tryEnter(id);
    announce(id, state);
  });
}

void ActivityMainMediator::showTag(Node& entry, const std::string& tag) {
  entry.child("tag").setVisible(!tag.empty());
  if (!tag.empty()) entry.child<Label>("tag.text").setText(text("Activity_Tag_" + tag));
}

/// Describes an activity that has not begun yet, with a button for its link.
void ActivityMainMediator::announce(const std::string& id, const std::string& when) {
  const auto& row = world().config().row<ActivityRow>(id);
  const std::string link = row.activityConfig["link"].text();
  popup(kAlertView,
        {.title = text(row.title),
         .content = text(row.desc) + "\n" + when,
         .okText = link.empty() ? "" : text("Common_Go"),
         .sureBtn = true},
        [this, link](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK && !link.empty()) openLink(link);
        });
}

}  // namespace qel
