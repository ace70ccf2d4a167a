#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/setting/view/CDKeyMediator.h"
#include "qel/gameplay/setting/view/SettingMediator.h"

namespace qel::features {

void setting(Client& client) {
  client.startWith<SettingSystem>();  // gift codes are answered by a push
  ViewRegistry& views = client.views();
  views.add<SettingMediator>(kSettingView, "asset/ui/SettingView.csb");
  views.add<ChangeNameMediator>(kChangeNameView, "asset/ui/ChangeNameView.csb");
  views.add<CDKeyMediator>(kCDKeyView, "asset/ui/CDKeyView.csb");
  views.add<FeedbackMediator>(kFeedbackView, "asset/ui/FeedbackView.csb");
}

}  // namespace qel::features
