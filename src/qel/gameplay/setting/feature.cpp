/*
 * Registers the settings with the client: the system behind them, the touch sparks on the toast
 * layer, and four views, each tied to a key and a layout file. Mediators later open the popups by
 * these keys, as SettingMediator does for renaming, gift codes and feedback.
 */
#include "qel/base/ScreenLayers.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/setting/view/CDKeyMediator.h"
#include "qel/gameplay/setting/view/ChangeNameMediator.h"
#include "qel/gameplay/setting/view/FeedbackMediator.h"
#include "qel/gameplay/setting/view/SettingMediator.h"
#include "qel/gameplay/setting/view/TouchSparks.h"

namespace qel::features {

void setting(Client& client) {
  // Created at the start, because the outcome of a gift code comes as a push.
  client.startWith<SettingSystem>();
  client.atStart([](Client& started) {
    screenLayer(started, ScreenLayer::Toast).make<TouchSparks>(started).setAnchor({0, 0});
  });
  ViewRegistry& views = client.views();
  views.add<SettingMediator>(kSettingView, "asset/ui/SettingView.csb");
  views.add<ChangeNameMediator>(kChangeNameView, "asset/ui/ChangeNameView.csb");
  views.add<CDKeyMediator>(kCDKeyView, "asset/ui/CDKeyView.csb");
  views.add<FeedbackMediator>(kFeedbackView, "asset/ui/FeedbackView.csb");
}

}  // namespace qel::features
