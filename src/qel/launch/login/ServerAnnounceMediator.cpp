#include "qel/launch/login/ServerAnnounceMediator.h"

#include "config/TextTemplate.h"
#include "engine/Device.h"
#include "engine/widgets/RichText.h"
#include "qel/launch/login/LoginSystem.h"

namespace qel {

void ServerAnnounceMediator::enterWithData() {
  const std::string& announcement = get<LoginSystem>().getAnnounce();
  const bool marked = announcement.find("<font") != std::string::npos;
  // The player has not entered yet, so links lead to pages of the web, and not into the game.
  keep(view().child<RichText>("main.list.text").linkTapped().connect([](const std::string& link) {
    Device::openUrl(link);
  }));
  setRichText("main.list.text", marked ? announcement : escapeMarkup(announcement));
}

}  // namespace qel
