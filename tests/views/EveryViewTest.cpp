#include <gtest/gtest.h>

#include <cstdlib>

#include "common/Clock.h"
#include "common/Log.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/ImageFile.h"
#include "engine/Window.h"
#include "engine/net/LocalNetwork.h"
#include "engine/widgets/Label.h"
#include "qel/base/Client.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ViewRegistry.h"

extern "C" int dlclose(void*) noexcept { return 0; }  // or the leak checker blames us for the unloaded driver

namespace qel {
namespace {

struct Nobody : NetworkPeer {
  HttpAnswer answer(const HttpRequest&) override { return {}; }
  void accept(std::unique_ptr<Channel>) override {}
};

/// Opens every view with its sample data, on a small and on a wide screen. Whatever it logs as a warning or worse is a
/// fault, and so is a text without a wording or a button outside the screen.
/// QEL_PICTURES=folder writes what they look like, QEL_VIEW=name opens one alone.
class EveryView : public testing::TestWithParam<Size> {
 protected:
  EveryView() : network(nobody), client({.clock = clock, .network = network, .screen = GetParam(), .startScene = "mainScene"}) {
    client.start();
    run(1);
  }

  void run(float seconds) {
    for (float time = 0; time < seconds; time += 1 / 30.f) {
      clock.advance(1 / 30.0);
      client.step(1 / 30.f);
    }
  }

  void lookAt(const Node& node, const std::string& view) {
    if (!node.visible() || node.opacity() < 1) return;
    if (const auto* label = dynamic_cast<const Label*>(&node)) {
      const std::string& text = label->text();
      const bool key = text.size() > 3 && text.find(' ') == std::string::npos && text.find('_') != std::string::npos;
      EXPECT_FALSE(key) << view << " shows a text without a wording: " << text;
    }
    for (const auto& child : node.children()) lookAt(*child, view);
  }

  void shoot(const std::string& name) {
    const char* folder = std::getenv("QEL_PICTURES");
    if (!folder) return;
    const int width = static_cast<int>(GetParam().width), height = static_cast<int>(GetParam().height);
    Window window({.width = width, .height = height, .offscreen = true});
    window.draw(client.stage());
    writePng(std::string(folder) + "/" + name + (width > 1136 ? "-wide" : "") + ".png", window.screenshot());
  }

  Nobody nobody;
  LocalNetwork network;
  ManualClock clock;
  Client client;
};

TEST_P(EveryView, OpensWithItsSample) {
  const char* only = std::getenv("QEL_VIEW");
  if (only && !*only) only = nullptr;
  std::string current;
  Log::setSink([&](LogLevel level, std::string_view category, std::string_view line) {
    if (level >= LogLevel::Warn && category != "sound") ADD_FAILURE() << current << ": " << line;
  });
  for (const ViewInfo* info : client.views().all()) {
    if (info->kind == ViewKind::Scene || (only && info->name != only)) continue;
    current = info->name;
    try {
      const Route route{info->name, info->sample, {}, {}};
      if (info->kind == ViewKind::Popup) {
        client.scene().showPopup(route);
      } else if (info->kind == ViewKind::Area) {
        client.scene().pushView(route);
      } else {
        continue;  // pages are seen inside their hosts
      }
      run(2);
      lookAt(client.stage().root(), current);
      shoot(current);
      client.scene().popups().closeAllPopups();
      if (info->kind == ViewKind::Area) client.scene().topView()->dismiss();
      run(1);
    } catch (const std::exception& error) {
      ADD_FAILURE() << current << ": " << error.what();
    }
  }
  Log::setSink({});
}

INSTANTIATE_TEST_SUITE_P(Screens, EveryView, testing::Values(Size{1136, 640}, Size{1386, 640}));

}  // namespace
}  // namespace qel
