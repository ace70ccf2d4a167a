#pragma once

#include "common/Clock.h"
#include "common/Event.h"
#include "common/OneOfEach.h"
#include "common/Random.h"

namespace qel {

class ConfigReader;
class Strings;

/// All that rules may ask for: other models, data tables, time, chance, events. The client has one world, the local
/// server one for every player, so both run the same rules.
class World {
 public:
  World(Clock& clock, GeneralRandom& random, ConfigReader& config, const Strings& strings)
      : _clock(clock), _random(random), _config(config), _strings(strings) {}
  World(const World&) = delete;
  World& operator=(const World&) = delete;

  /// The one model of its kind, made on first use from this world.
  template <class Model>
  Model& get() {
    return _models.get<Model>(*this);
  }

  Clock& clock() { return _clock; }
  /// The general generator; battles have their own.
  GeneralRandom& random() { return _random; }
  ConfigReader& config() { return _config; }
  const Strings& strings() { return _strings; }

  EventDispatcher& events() { return _events; }
  template <class Data>
  void dispatch(const Event<Data>& event, const std::type_identity_t<Data>& data = {}) {
    _events.dispatch(event, data);
  }

  /// Server time in milliseconds: the device's clock corrected by what the server last said.
  std::int64_t serverMillis() const { return _clock.wallMillis() + _serverOffset; }
  void setServerOffset(std::int64_t millis) { _serverOffset = millis; }

 private:
  Clock& _clock;
  GeneralRandom& _random;
  ConfigReader& _config;
  const Strings& _strings;
  std::int64_t _serverOffset = 0;
  EventDispatcher _events;
  OneOfEach _models;
};

}  // namespace qel
