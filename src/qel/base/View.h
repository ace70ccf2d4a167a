#pragma once

#include <any>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <typeinfo>

#include "common/Event.h"
#include "common/Fields.h"

namespace qel {

enum class ViewKind { Area, Popup, Page, Scene };

/// The typed key of a view, declared in its feature's api.h. `Data` is what it is opened with:
///
///   struct BuyEnergy { int amount = 60; FIELDS(amount) };
///   inline constexpr Popup<BuyEnergy> kBuyEnergyView{"buyEnergyView"};
///
/// Data that links may bring lists its fields. Data with callbacks in it does not need to.
template <ViewKind kKind, class DataType, class AnswerType>
struct ViewKey {
  using Data = DataType;
  using Answer = AnswerType;
  const char* name;
};

/// A full view: opened by `push` or `switchView`.
template <class Data = None>
using View = ViewKey<ViewKind::Area, Data, None>;
/// Opened by `popup`, and closes with an `Answer`.
template <class Data = None, class Answer = None>
using Popup = ViewKey<ViewKind::Popup, Data, Answer>;
/// A part of another screen: shown by `showPage`.
template <class Data = None>
using InnerView = ViewKey<ViewKind::Page, Data, None>;

/// What a view is opened with, or what it answers: a struct, or the parameters of a link, which as() reads as a struct.
class Payload {
 public:
  Payload() = default;
  template <class T>
  static Payload of(T&& data) {
    Payload payload;
    payload._data = std::forward<T>(data);
    return payload;
  }
  static Payload ofLink(Value parameters) {
    Payload payload;
    payload._link = std::move(parameters);
    return payload;
  }

  const Value& link() const { return _link; }

  /// An empty payload gives the defaults. Another struct than the one put in is a mistake of ours and throws.
  template <class T>
  T as() const {
    if (const T* data = std::any_cast<T>(&_data)) return *data;
    if (_data.has_value() && _data.type() != typeid(None))
      throw std::logic_error(std::string("Payload holds ") + _data.type().name() + ", not " + typeid(T).name());
    if constexpr (std::is_same_v<T, Value> || fields::HasFields<T>::value) {
      if (!_link.isNull()) return readFields<T>(_link);
    }
    return T{};
  }

 private:
  std::any _data;
  Value _link;
};

/// A view to open, and its data. Made from the view's key, or read from a "view://" link.
struct Route {
  std::string view;
  Payload payload;
  // Only for a link: "switch", "push" or "popup", by which the view opens. When it is empty, the link is left to
  // ViewInfo::tryEnter.
  std::string viewType;
  // Only for a link: the scene in which the view opens; empty for the present scene.
  std::string scene;

  template <ViewKind kKind, class Data, class Answer>
  static Route to(const ViewKey<kKind, Data, Answer>& view, std::type_identity_t<Data> data = {}) {
    return {view.name, Payload::of(std::move(data)), {}, {}};
  }
  /// "view://StrengthenView&viewType=push&tabType=3&scene=mainScene". Nothing for a text that is no link.
  static std::optional<Route> fromLink(std::string_view link);
};

}  // namespace qel
