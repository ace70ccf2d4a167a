#include "qel/launch/login/ServerAnnounceMediator.h"

#include "config/TextTemplate.h"
#include "qel/launch/login/LoginSystem.h"

namespace qel {

void ServerAnnounceMediator::enterWithData() {
  const std::string& announcement = get<LoginSystem>().getAnnounce();
  const bool marked = announcement.find("<font") != std::string::npos;
  setRichText("main.list.text", marked ? announcement : escapeMarkup(announcement));
}

}  // namespace qel
