#include <cstdio>

int main() { std::puts("The doll house is still empty."); }
