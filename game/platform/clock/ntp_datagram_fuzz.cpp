/*
 * Feeds bytes to the datagram's constructor and Answer, from a seed of the 48 bytes that the
 * constructor demands.
 */
#include "data/fuzz_fixture.h"
#include "game/platform/clock/ntp_datagram.h"

namespace {
const FuzzSubject s_timeDatagram({.Name = "TimeDatagram",
                                  .Read = [](ByteView data) { NtpDatagram(data).Answer(); },
                                  .Seeds = [] { return FuzzSeeds{Bytes(NtpDatagram::Size, 0x24)}; }});
}  // namespace
