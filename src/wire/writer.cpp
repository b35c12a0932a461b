#include "wire/writer.h"

namespace wire {

// `start`: position of the byte that was reserved for the length. The message follows it.
void Writer::WriteLength(size_t start) {
  const size_t length = _bytes.size() - start - 1;
  if (length < 0x80) {
    _bytes[start] = char(length);
    return;
  }
  std::string longLength;
  Writer(longLength).Varint(length);
  _bytes.replace(start, 1, longLength);
}

}  // namespace wire
