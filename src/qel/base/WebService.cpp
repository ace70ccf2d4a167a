#include "qel/base/WebService.h"

#include <algorithm>

#include "common/Json.h"
#include "common/Log.h"
#include "engine/Stage.h"

namespace qel {

namespace {
const Log kLog("web");
// Seconds for the whole request, also when the answer comes very slowly, because somebody looks at the screen
// meanwhile. A slow line needs its time for each step: finding the address, connecting, encryption and answer.
constexpr float kTimeout = 30;
}  // namespace

void WebService::ask(HttpRequest request, std::function<void(const WebAnswer&)> answered) {
  request.maxBytes = 1u << 20;
  const std::string place = request.url.substr(0, request.url.find('?'));
  _deadline = client().stage().scheduler().after(kTimeout, [this, place, answered] {
    kLog.warn("{}: takes too long", place);
    stopAsking();
    answered({});
  });
  _request = client().network().request(
      std::move(request), [this, place, answered = std::move(answered)](const HttpAnswer& http) {
        _deadline.disconnect();
        WebAnswer answer{http.status, http.hasInvalidCertificate, {}};
        JsonResult read = parseJson(http.body);
        if (read && read.value.isMap()) answer.content = std::move(read.value);
        if (!answer.ok())
          kLog.warn("{}: status {}, {}", place, http.status, http.error.empty() ? read.error : http.error);
        answered(answer);
      });
}

void WebService::stopAsking() {
  _request.disconnect();
  _deadline.disconnect();
}

std::string WebService::problemOf(const WebAnswer& answer, const std::string& address) const {
  if (answer.hasInvalidCertificate) return text("Web_Unproven", Value::map({{"address", address}}));
  if (answer.status == 0) return text("Web_NoConnection", Value::map({{"address", address}}));
  switch (answer.status) {
    case 409:
      return text("Web_ManyNewNames");
    case 429:
      return text("Web_Crowded");
    case 503:
      return text("LOGIN_WEIHU");
    case 507:
      return text("Web_DiskFull");
    default:
      // From 500 on the fault is on the server's side, and its log says more.
      return text(answer.status >= 500 ? "Web_Broken" : "Web_BadAnswer");
  }
}

bool isWebAddress(std::string_view address) {
  for (const std::string_view start : {"http://", "https://"}) {
    if (!address.starts_with(start) || address.size() == start.size() || address.size() > 200) continue;
    return std::ranges::all_of(address, [](char c) { return c > ' ' && c < 127 && c != '"' && c != '\\'; });
  }
  return false;
}

}  // namespace qel
