#pragma once
// AssetLoadQueue: lets go of what is no longer needed little by little, while nothing is being loaded. Walking back and
// forth between two rooms then loads nothing twice, and no frame pays for a whole room.
//
//   AssetLoadQueue::AddLoad(load, _content);
//   AssetLoadQueue::EnqueueUnload(_content);         // instead of _content.Release()
//
// While it is switched off, assets are let go at once.
#include "assets/asset_ref.h"

namespace AssetLoadQueue {
void AddLoad(const Request<>& load, const AssetRef<void>& asset);
void EnqueueUnload(const AssetRef<void>& asset);
// The reference is needed again. Others to the same asset are released now.
void DequeueUnload(const AssetRef<void>& asset);
}  // namespace AssetLoadQueue

// Kept in the preferences. Numbers below 1 count as 1.
namespace AssetLoadQueueSettings {
bool IsEnabled();
void SetIsEnabled(bool isEnabled);
int LoadPriority();  // from so many running loads on, nothing is released
void SetLoadPriority(int loads);
int UnloadsPerProcess();  // in one frame
void SetUnloadsPerProcess(int count);
int UpdateInterval();  // in frames
void SetUpdateInterval(int frames);
}  // namespace AssetLoadQueueSettings
