// What the leak checker of test builds leaves out: the software driver keeps a few small things of its own when the
// last picture is taken just before the end, a library of FFmpeg's one for each loading, and Vorbis' a few bytes of a
// damaged file.

// NOLINTBEGIN(bugprone-reserved-identifier): its name for this
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri.so\nleak:libsrt\nleak:libvorbis\n"; }
// NOLINTEND(bugprone-reserved-identifier)
