#pragma once

#include <functional>

namespace qel {

/// The one thread beside the main one: it computes ahead what takes too long for a frame. Jobs run in their order; what
/// they make is fetched by the main thread, which alone touches nodes, views and the graphics card.
namespace Worker {

void run(std::function<void()> job);
/// For jobs that the player waits for: they come before those of run().
void runFirst(std::function<void()> job);
/// Waits until everything asked for so far is done; for tests and the end of the program.
void finish();

}  // namespace Worker
}  // namespace qel
