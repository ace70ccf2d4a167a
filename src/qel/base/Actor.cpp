#include "qel/base/Actor.h"

#include "config/Strings.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ToastManager.h"
#include "qel/base/ViewRegistry.h"

namespace qel {

std::string Actor::text(std::string_view key, const Value& params) const { return world().strings().get(key, params); }

void Actor::showTip(std::string_view text) const { get<ToastManager>().showTip(text); }

void Actor::showTip(std::string_view text, float seconds) const { get<ToastManager>().showTip(text, seconds); }

void Actor::push(Route route) const { _client.scene().pushView(std::move(route)); }

void Actor::switchView(Route route) const { _client.scene().switchView(std::move(route)); }

void Actor::popup(Route route, std::function<void(const Payload&)> closed) {
  popup(std::move(route), std::move(closed), PopupOptions{});
}

void Actor::popup(Route route, std::function<void(const Payload&)> closed, const PopupOptions& options) {
  _client.scene().showPopup(route, std::move(closed), options);
}

bool Actor::openLink(std::string_view link, const Value& extra) const {
  auto route = Route::fromLink(link);
  if (!route) return false;
  Value parameters = route->payload.link();
  for (const auto& [key, value] : extra.members()) parameters.set(key, value);
  route->viewType = parameters["viewType"].text();
  route->scene = parameters["scene"].text();
  route->payload = Payload::ofLink(parameters);

  // Links come from tables, texts and the server, so they may lead anywhere.
  const ViewInfo* info = _client.views().find(route->view);
  const ViewInfo* scene = route->scene.empty() ? nullptr : _client.views().find(route->scene);
  const bool shows = info && (info->kind == ViewKind::Area || info->kind == ViewKind::Popup);
  if (!shows || (!route->scene.empty() && (!scene || scene->kind != ViewKind::Scene))) {
    showTip(text("Link_Unknown"));
    return false;
  }
  if (const std::string locked = _client.views().whyLocked(*info); !locked.empty()) {
    showTip(locked);
    return false;
  }

  std::function<void()> go;
  std::string& type = route->viewType;
  if (type == "switch" || type == "push" || type == "popup") {
    if (info->kind == ViewKind::Popup)
      type = "popup";
    else if (type == "popup")
      type = "push";
    go = [&client = _client, route = *route] { client.open(route); };
  }
  if (info->tryEnter) {
    info->tryEnter(_client, parameters, std::move(go));
  } else if (go) {
    go();
  } else {
    return false;
  }
  return true;
}

}  // namespace qel
