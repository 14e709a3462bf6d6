#include "game/grownups/device/email_manager.h"

#include "device/host.h"

void EmailManager::SendEmail(const Mail& mail) { Host::Current().Links->Compose(mail); }
