// What the leak checker of test builds leaves out: the software driver keeps a few small things of its own when the
// last picture is taken just before the end.

// NOLINTBEGIN(bugprone-reserved-identifier): its name for this
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri.so\n"; }
// NOLINTEND(bugprone-reserved-identifier)
