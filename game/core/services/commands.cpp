/*
 * Keeps two stacks of commands, the executed and the reverted, and moves commands between their
 * ends. After A and B, a revert leaves A executed and B waiting; executing C then gives A, C and
 * drops B.
 */
#include "game/core/services/commands.h"

namespace {
std::shared_ptr<ICommand> TakeLast(std::vector<std::shared_ptr<ICommand>>& stack) {
  if (stack.empty()) return nullptr;
  std::shared_ptr<ICommand> last = std::move(stack.back());
  stack.pop_back();
  return last;
}
}  // namespace

void CommandInvoker::Execute(std::shared_ptr<ICommand> command) {
  if (!command) throw NullArgumentError("command");
  // Runs before the stacks change, so a command that throws is not recorded and what was reverted
  // stays available.
  command->Execute();
  _previous.push_back(std::move(command));
  _next.clear();
}

std::shared_ptr<ICommand> CommandInvoker::ExecuteNext() {
  std::shared_ptr<ICommand> command = TakeLast(_next);
  if (!command) return nullptr;
  command->Execute();
  _previous.push_back(command);
  return command;
}

std::shared_ptr<ICommand> CommandInvoker::RevertPrevious() {
  std::shared_ptr<ICommand> command = TakeLast(_previous);
  if (!command) return nullptr;
  command->Revert();
  _next.push_back(command);
  return command;
}

void CommandInvoker::Clear() {
  while (const auto command = TakeLast(_next)) command->Dispose();
  while (const auto command = TakeLast(_previous)) command->Dispose();
}
