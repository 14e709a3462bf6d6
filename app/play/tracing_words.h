#pragma once

// All that stands in rooms, lies in a doll's hand or in the tray, by the records; `expect things traced` looks for it.
void RememberThings();
