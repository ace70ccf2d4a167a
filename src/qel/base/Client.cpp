#include "qel/base/Client.h"

#include <map>

#include "common/Log.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/Layout.h"
#include "engine/LayoutRules.h"
#include "engine/Pictures.h"
#include "engine/net/Network.h"
#include "engine/sound/SoundPlayer.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/Grain.h"
#include "legs/StringChecker.h"
#include "legs/TimeUtil.h"
#include "qel/base/CommonViews.h"
#include "qel/base/Curtains.h"
#include "qel/base/Events.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/GuideTargets.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ScreenLayers.h"
#include "qel/base/ToastManager.h"
#include "qel/base/ViewNode.h"
#include "qel/base/ViewRegistry.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

/// All that a reboot ends.
struct Client::Game {
  Game(Client& client, ConfigReader& config, const Strings& strings)
      : world(client.clock(), client._random, config, strings) {}

  World world;
  ViewRegistry views;
  GuideTargets guideTargets;
  std::function<void(const Value&)> takePlayerData;
  std::vector<std::function<void(Client&)>> atStart;
  Node* root = nullptr;
  std::map<ScreenLayer, Node*> layers;
  QelSceneMediator* scene = nullptr;
  // Callbacks that lead to the next scene are bound to this, so that recover() can cancel them.
  std::unique_ptr<Owner> sceneChange = std::make_unique<Owner>();
  Curtains* curtains = nullptr;
  std::unique_ptr<PopupViewGroup> alerts;
  // Destroyed first, because systems use all of the above.
  OneOfEach systems;
};

Client::Client(Setup setup)
    : _setup(std::move(setup)),
      _ownConfig(_setup.config ? nullptr : std::make_unique<ConfigReader>()),
      _ownStrings(_setup.strings ? std::make_shared<Strings>(*_setup.strings) : std::make_shared<Strings>()),
      _random(_setup.seed),
      _storage(std::make_unique<LocalStorage>(_setup.storageFile)),
      _stage(_setup.screen) {
  _stage.scheduler().setClock(_setup.clock);
  if (!_setup.config) _setup.config = _ownConfig.get();
  _ownStrings->setClock([this](std::string_view hour) {
    return _game ? world().get<TimeUtil>().localClock(std::string(hour) + ":00") : std::string(hour);
  });
  _setup.strings = _ownStrings.get();
  if (!_setup.features) _setup.features = registerFeatures;
  setLayoutTexts([strings = _ownStrings](std::string_view key) { return strings->get(key); });
  EditBox::setWordFilter([checker = std::make_shared<StringChecker>(*_setup.config)](std::string_view typed) {
    return checker->checkString(typed).result != StringCheckResult::Clean;
  });
  _gameServer = std::make_unique<GameServerAgent>(*this);
}

/// Layouts of the whole program share these texts, so they must not ask the clock of a client that has ended.
Client::~Client() { _ownStrings->setClock({}); }

void Client::start() { beginGame(); }

void Client::beginGame() {
  _game = std::make_unique<Game>(*this, *_setup.config, *_setup.strings);
  Node& root = _stage.root().make<Node>();
  root.setName("game").setAnchor({0, 0}).setSize(_stage.size());
  Node& grain = root.add(std::make_unique<Grain>(), 1000);
  grain.setAnchor({0, 0}).setSize(_stage.size());
  root.keep(_stage.resized().connect([this, &root, &grain] {
    root.setSize(_stage.size());
    grain.setSize(_stage.size());
    for (const auto& [layer, node] : _game->layers) node->setSize(_stage.size());
    if (!_game->scene) return;
    _game->scene->adjustLayout(_game->scene->getFullScreenFrame());
    _game->alerts->adjustLayout(_game->scene->getFullScreenFrame());
  }));
  _game->root = &root;
  _game->curtains = &screenLayer(*this, ScreenLayer::Curtain).make<Curtains>(*this);
  _game->alerts = std::make_unique<PopupViewGroup>(*this, screenLayer(*this, ScreenLayer::Alert), 0);

  registerCommonViews(*this);
  _setup.features(*this);
  const auto callbacks = std::move(_game->atStart);
  for (const auto& callback : callbacks) callback(*this);
  enterScene({}, _setup.startScene);
}

void Client::step(float seconds) {
  if (isInGame()) _sinceFailure += seconds;
  _setup.network.poll();
  _gameServer->poll();
  _stage.step(seconds);
  if (_setup.sound) _setup.sound->step(seconds);
}

void Client::reboot() {
  if (std::exchange(_rebooting, true)) return;
  _stage.atFrameEnd([this] {
    if (_rebooting) beginAnew();
  });
}

void Client::beginAnew() {
  _gameServer->closeConnect();
  // Nothing runs at this point, so the screen can go at once, and before the systems that it uses.
  _game->root->detach().reset();
  _game.reset();
  _rebooting = false;
  beginGame();
}

bool Client::isInGame() const { return hasScene() && _game->scene->getViewName() != _setup.startScene; }

void Client::recover(const std::exception& error) {
  // Seconds of play after which an exception doesn't count as following the last one.
  constexpr float kCalm = 10;
  _failures = std::exchange(_sinceFailure, 0.0f) < kCalm ? _failures + 1 : 1;
  const std::string view = hasScene() ? scene().getTopViewName() : "";
  Log("client").error("{} has thrown, {} in a row: {}", view, _failures, error.what());
  if (_failures > 2) throw;
  // The exception may have prevented a reboot that was already asked for, so it happens now.
  if (_rebooting || !isInGame()) return beginAnew();
  if (dynamic_cast<const UnfitMessage*>(&error)) return _gameServer->giveUp();
  if (_failures > 1) return beginAnew();
  _game->sceneChange = std::make_unique<Owner>();
  world().dispatch(EVT_SCENE_FAILED);
  enterScene({}, "mainScene");
  auto& toasts = get<ToastManager>();
  toasts.showTip(toasts.text("Base_Fell"));
}

void Client::setRoleId(std::string id) {
  // The player's data will tell the rest of it. What another server sends before must reach no notes from home.
  _noteId = isAtHome() ? id : id + "@";
  _roleId = std::move(id);
}

void Client::synchronize(const Value& answer) {
  if ((answer.has("d") || answer.has("del")) && _game->takePlayerData) _game->takePlayerData(answer);
}

void Client::takePlayerDataWith(std::function<void(const Value& answer)> taker) {
  _game->takePlayerData = std::move(taker);
}

void Client::relaunch() { _setup.relaunch ? _setup.relaunch() : reboot(); }

World& Client::world() { return _game->world; }
ViewRegistry& Client::views() { return _game->views; }
GuideTargets& Client::guideTargets() { return _game->guideTargets; }
Curtains& Client::curtains() { return *_game->curtains; }
PopupViewGroup& Client::alerts() { return *_game->alerts; }
bool Client::hasScene() const { return _game && _game->scene; }

OneOfEach& Client::systems() { return _game->systems; }

void Client::atStart(std::function<void(Client&)> callback) { _game->atStart.push_back(std::move(callback)); }

QelSceneMediator& Client::scene() {
  if (!_game->scene) throw std::logic_error("No scene is on the screen");
  return *_game->scene;
}

void Client::switchScene(std::string_view name) { switchScene(name, Route()); }

void Client::switchScene(std::string_view name, Route first) {
  views().require(name);
  if (_game->scene) _game->scene->leave();
  // Bound to `sceneChange`, because an exception may lead to another scene before the curtains are closed.
  _game->curtains->close(_game->sceneChange->bind([this, name = std::string(name), first = std::move(first)] {
    // The reboot comes first at the end of the frame, so the scene would be opened in the new game.
    if (_rebooting) return;
    _stage.atFrameEnd(_game->sceneChange->bind([this, name, first] {
      if (_rebooting) return;
      enterScene(first, name);
    }));
  }));
}

void Client::enterScene(const Route& first, std::string_view name) {
  const ViewInfo& info = _game->views.require(name);
  if (info.kind != ViewKind::Scene) throw std::logic_error(info.name + " is no scene: a link can open it in one");
  std::vector<ViewWish> wishes;
  if (_game->scene) {
    wishes = _game->scene->takeWishes();
    // Views that end may still ask the scene for something, so it is forgotten only afterwards.
    ViewNode::of(*_game->scene).end();
    _game->scene = nullptr;
  }
  ViewNode& node = ViewNode::make(*this, info, screenLayer(*this, ScreenLayer::Scene));
  auto& scene = static_cast<QelSceneMediator&>(node.mediator());
  _game->scene = &scene;
  scene.onRegister();
  scene.adjustLayout(scene.getFullScreenFrame());
  scene.enterScene(first);
  for (ViewWish& wish : wishes) scene.addWish(std::move(wish));
  // If the scene opens a view, the curtains open once that view stands.
  if (scene.settled()) _game->curtains->open();
  // At the end of the frame the old scene is gone, and its pictures can go, too.
  _stage.atFrameEnd([] { Pictures::freeUnused(); });
}

void Client::open(const Route& route) {
  const ViewInfo& info = _game->views.require(route.view);
  if (info.kind == ViewKind::Popup) {
    scene().showPopup(route);
    return;
  }
  if (!route.scene.empty() && route.scene != scene().getViewName()) return switchScene(route.scene, route);
  if (route.viewType == "switch") return scene().switchView(route);
  scene().pushView(route);
}

Node& screenLayer(Client& client, ScreenLayer layer) {
  Node*& node = client._game->layers[layer];
  if (!node) {
    node = &client._game->root->add(std::make_unique<Node>(), static_cast<int>(layer));
    node->setAnchor({0, 0}).setSize(client.stage().size());
    // So that layouts on this layer can be placed by its edges.
    node->setLayoutRules(std::make_shared<LayoutRules>());
  }
  return *node;
}

}  // namespace qel
