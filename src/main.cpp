#include <cstdio>

int main() {
  std::puts("Brisklet");
  return 0;
}
