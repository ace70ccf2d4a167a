/*
 * Gives actors their shortcuts to texts, tips and navigation, each passed on to the world, the
 * toast manager or the client's scene. The longest path is that of a link: it is parsed, merged
 * with the caller's parameters, checked against the registered views and their locks, and only
 * then opened, directly or through the view's own entry hook.
 */
#include "qel/base/Actor.h"

#include "config/Strings.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ToastManager.h"
#include "qel/base/ViewRegistry.h"

namespace qel {

std::string Actor::text(std::string_view key, const Value& params) const { return world().strings().get(key, params); }

void Actor::showTip(std::string_view text) const { get<ToastManager>().showTip(text); }

void Actor::showTip(std::string_view text, float seconds) const { get<ToastManager>().showTip(text, seconds); }

void Actor::pushRoute(Route route) const { _client.scene().pushView(std::move(route)); }

void Actor::switchRoute(Route route) const { _client.scene().switchView(std::move(route)); }

void Actor::showPopup(Route route, std::function<void(const Payload&)> closed, const PopupOptions* options) const {
  _client.scene().showPopup(std::move(route), std::move(closed), options ? *options : PopupOptions{});
}

bool Actor::openLink(std::string_view link, const Value& extra) const {
  auto route = Route::fromLink(link);
  if (!route) return false;
  Value parameters = route->payload.link();
  // Values in `extra` win over those of the link, even for "viewType" and "scene", which are
  // therefore read again from the merged result.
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
  // An empty string means that the view is open; otherwise it is the text to show the player.
  if (const std::string locked = _client.views().whyLocked(*info); !locked.empty()) {
    showTip(locked);
    return false;
  }

  // If that view is on top already, a second one would show the player the same view again on the way back.
  if (route->viewType == "push" && _client.scene().getTopViewName() == route->view) route->viewType = "switch";

  // Stays empty for any other view type. It holds a copy of the route and no `this`, so a hook may
  // call it after this method has returned.
  std::function<void()> go;
  if (const std::string& type = route->viewType; type == "switch" || type == "push" || type == "popup")
    go = [&client = _client, route = *route] { client.open(route); };
  // The hook decides whether and when to call `go`, so true doesn't mean that the view has opened.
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
