#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "qel/base/BaseViewMediator.h"

namespace qel {

class ConfigReader;
class QelAreaViewMediator;
class QelPopupViewMediator;
class QelSceneMediator;

struct ViewInfo {
  std::string name;
  std::string layout;
  ViewKind kind = ViewKind::Page;
  /// What a test opens the view with.
  Payload sample;
  /// A row of "UnlockSystem". While that is locked, links don't open the view, but tell what unlocks it.
  std::string unlock;
  /// For views that a link can't open without a check or a preparation. The function then calls `go`, which opens the
  /// view as the link asks, or opens another one itself. `go` is empty for links without a view type.
  std::function<void(Client&, const Value& parameters, std::function<void()> go)> tryEnter;

  std::function<std::unique_ptr<BaseViewMediator>(const ViewContext&)> make;
  std::function<void(BaseViewMediator&, const Payload&)> enter;
};

/// Every view there is, by name. Features fill it; navigation, links, stories and tests read it.
class ViewRegistry {
 public:
  /// `sample` is data that the view can be opened with at any time, by the test that opens them all.
  template <class Mediator, ViewKind kKind, class Data, class Answer>
  ViewInfo& add(const ViewKey<kKind, Data, Answer>& view, std::string_view layout,
                std::type_identity_t<Data> sample = {}) {
    static_assert(std::is_constructible_v<Mediator, const ViewContext&>,
                  "The mediator must inherit its base's constructor: using Base::Base;");
    static_assert(
        std::is_base_of_v<QelAreaViewMediator, Mediator> == (kKind == ViewKind::Area) &&
            std::is_base_of_v<QelPopupViewMediator, Mediator> == (kKind == ViewKind::Popup),
        "The key is of another kind than the mediator: a full view has a View, a popup a Popup, a page an InnerView");
    if constexpr (kKind == ViewKind::Popup)
      static_assert(std::is_same_v<typename Mediator::Answer, Answer>,
                    "The popup closes with another answer than its key names: inherit AnsweringPopup<Answer>");
    ViewInfo& info = add(view.name, layout);
    info.kind = kKind;
    info.sample = Payload::of(std::move(sample));
    info.make = [](const ViewContext& context) { return std::make_unique<Mediator>(context); };
    info.enter = [](BaseViewMediator& mediator, const Payload& payload) {
      auto& self = static_cast<Mediator&>(mediator);
      if constexpr (requires(const Data& data) { self.enterWithData(data); }) {
        self.enterWithData(payload.as<Data>());
      } else if constexpr (requires { self.enterWithData(); }) {
        self.enterWithData();
      } else if constexpr (requires(const Data& data) { self.setupView(data); }) {
        self.setupView(payload.as<Data>());
      } else if constexpr (requires { self.setupView(); }) {
        self.setupView();
      }
    };
    return info;
  }

  /// Registers a scene, which decides what it opens first and gives music to views without any.
  template <class Scene>
  ViewInfo& addScene(std::string_view name) {
    ViewInfo& info = add(name, "");
    info.kind = ViewKind::Scene;
    info.make = [](const ViewContext& context) { return std::make_unique<Scene>(context); };
    return info;
  }

  /// Null for an unknown name.
  const ViewInfo* find(std::string_view name) const;
  const ViewInfo& require(std::string_view name) const;
  std::vector<const ViewInfo*> all() const;

  /// Returns the sentence that tells what unlocks a row of "UnlockSystem"; empty when the row is unlocked.
  using WhyLocked = std::function<std::string(std::string_view system)>;
  void setWhyLocked(WhyLocked whyLocked) { _whyLocked = std::move(whyLocked); }
  /// What unlocks the view, as a sentence; empty when it is unlocked.
  std::string whyLocked(const ViewInfo& view) const {
    return _whyLocked && !view.unlock.empty() ? _whyLocked(view.unlock) : std::string();
  }

  /// The links in the tables that open nothing, each with a place where it stands: table, row and column.
  std::map<std::string, std::string> deadLinks(ConfigReader& config) const;

 private:
  /// A second view of a name is a mistake of ours and throws.
  ViewInfo& add(std::string_view name, std::string_view layout);
  std::map<std::string, std::unique_ptr<ViewInfo>, std::less<>> _views;
  WhyLocked _whyLocked;
};

}  // namespace qel
