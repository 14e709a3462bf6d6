#pragma once
// Hands a message to the device's mail program, where a grown-up sends it.
#include "device/plugins.h"

namespace EmailManager {
void SendEmail(const Mail& mail);
}
