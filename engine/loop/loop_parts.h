#pragma once
// What a session sets up and frees in this folder's own files.
namespace LoopParts {
void BuildPhases();
void ForgetPhases();
void ForgetRoutines();
void FinishTasks();         // until no background work runs
void FinishEarlierTasks();  // those that earlier frames began
bool HasEarlierTasks();     // they still run
void ForgetRequests();
}  // namespace LoopParts
