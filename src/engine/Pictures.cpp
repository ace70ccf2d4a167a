#include "engine/Pictures.h"

#include <atomic>
#include <condition_variable>
#include <deque>
#include <filesystem>
#include <mutex>
#include <thread>
#include <unordered_map>

#include "common/File.h"
#include "common/Log.h"
#include "engine/Fonts.h"
#include "engine/ImageFile.h"
#include "engine/Texture.h"
#include "engine/art/Drawing.h"
#include "engine/art/Icons.h"

namespace qel::Pictures {
namespace {

float screenScale = 1;

std::unordered_map<std::string, Picture>& known() {
  static std::unordered_map<std::string, Picture> pictures;
  return pictures;
}

Picture whole(std::shared_ptr<Texture> texture) {
  const Size size = texture->size();
  return {std::move(texture), {0, 0, size.width, size.height}, size, {}};
}

/// A name may come from a table or a server: it never leads out of the data.
std::string fileOf(std::string_view name) {
  if (name.empty() || name.front() == '/' || name.find("..") != std::string_view::npos ||
      name.find('\0') != std::string_view::npos)
    return {};
  std::string path = dataPath(name);
  std::error_code error;
  return std::filesystem::is_regular_file(path, error) ? path : std::string();
}

Bitmap readOrDraw(const std::string& path, const std::string& name, float scale) {
  if (auto bitmap = readImage(path)) return std::move(*bitmap);
  Log("engine").warn("The picture {} is broken", path);
  return art::drawingOf(name).paint(scale);
}

/// One thread that paints ahead. What it has done waits for the start of a frame.
class Worker {
 public:
  struct Job {
    std::shared_ptr<Texture> texture;
    float scale;
    std::string file;  // looked at for the answer only
    std::function<void(bool)> done;
    Bitmap bitmap;
    bool good = true;
  };

  ~Worker() {
    if (!_thread.joinable()) return;
    {
      const std::lock_guard lock(_mutex);
      _ends = true;
    }
    _wake.notify_all();
    _thread.join();
  }

  void add(Job job) {
    if (!_thread.joinable()) _thread = std::thread([this] { run(); });
    const std::lock_guard lock(_mutex);
    ++_pending;
    _waiting.push_back(std::move(job));
    _wake.notify_one();
  }

  std::vector<Job> takeDone() {
    if (_pending == 0) return {};
    const std::lock_guard lock(_mutex);
    _pending -= static_cast<int>(_done.size());
    return std::exchange(_done, {});
  }

 private:
  void run() {
    std::unique_lock lock(_mutex);
    while (true) {
      _wake.wait(lock, [this] { return _ends || !_waiting.empty(); });
      if (_ends) return;
      Job job = std::move(_waiting.front());
      _waiting.pop_front();
      lock.unlock();
      try {
        if (!job.file.empty()) {
          auto bitmap = readImage(job.file);
          job.good = bitmap.has_value();
          if (bitmap) job.bitmap = std::move(*bitmap);
        } else {
          job.bitmap = job.texture->paint(job.scale);
        }
      } catch (const std::exception& error) {
        Log("engine").warn("A picture can't be painted ahead: {}", error.what());
        job.good = false;
      }
      lock.lock();
      _done.push_back(std::move(job));
    }
  }

  std::mutex _mutex;
  std::condition_variable _wake;
  std::deque<Job> _waiting;
  std::vector<Job> _done;
  std::atomic<int> _pending = 0;
  bool _ends = false;
  std::thread _thread;
};

Worker& worker() {
  known();  // outlives the worker
  static Worker one;
  return one;
}

}  // namespace

Picture get(std::string_view name) {
  std::string key(name);
  if (const auto found = known().find(key); found != known().end()) return found->second;
  Picture picture;
  const std::string file = fileOf(name);
  if (const auto size = file.empty() ? std::nullopt : imageSize(file)) {
    picture = whole(std::make_shared<Texture>(*size, [file, key] { return readOrDraw(file, key, 1); }));
  } else {
    if (!file.empty()) Log("engine").warn("The picture {} is broken", file);
    const art::Drawing drawing = art::drawingOf(name);
    picture = whole(std::make_shared<Texture>(drawing.size, drawing.paint));
  }
  return known().emplace(std::move(key), std::move(picture)).first->second;
}

Picture icon(std::string_view id, float height) {
  const std::string name(id);
  return bake("icon " + std::to_string(height) + " " + name, {height, height},
              [name, height](float scale) { return art::paintIcon(name, height, scale); });
}

Picture bake(std::string_view key, Size size, float scale, const std::function<Bitmap()>& paint) {
  std::string name = "baked " + std::string(key);
  if (const auto found = known().find(name); found != known().end()) return found->second;
  return known().emplace(std::move(name), whole(std::make_shared<Texture>(size, paint, scale))).first->second;
}

Picture bake(std::string_view key, Size size, const std::function<Bitmap(float)>& paint) {
  std::string name = "baked " + std::string(key);
  if (const auto found = known().find(name); found != known().end()) return found->second;
  return known().emplace(std::move(name), whole(std::make_shared<Texture>(size, paint))).first->second;
}

Picture pattern(std::string_view name) {
  std::string key = "pattern " + std::string(name);
  if (const auto found = known().find(key); found != known().end()) return found->second;
  const Picture single = get(name);
  auto texture =
      std::make_shared<Texture>(single.size, [source = single.texture](float scale) { return source->paint(scale); });
  texture->setRepeating();
  return known().emplace(std::move(key), whole(std::move(texture))).first->second;
}

bool exists(std::string_view name) { return !fileOf(name).empty() || art::drawingOf(name).known; }

void prepare(std::string_view name, std::function<void(bool)> done) {
  const Picture picture = get(name);
  worker().add({picture.texture,
                screenScale,
                picture.texture->isReady() ? std::string() : fileOf(name),
                std::move(done),
                {},
                true});
}

void deliver() {
  for (Worker::Job& job : worker().takeDone()) {
    if (job.good && !job.bitmap.empty() && !job.texture->isReady())
      job.texture->prepare(std::move(job.bitmap), job.scale);
    if (job.done) job.done(job.good);
  }
}

void collect() {
  std::erase_if(known(), [](const auto& entry) { return entry.second.texture.use_count() == 1; });
  Fonts::collect();
}

void setScreenScale(float scale) { screenScale = scale; }

}  // namespace qel::Pictures
