/*
 * Turns the resident pages that Linux counts in /proc into kilobytes, or gives 0.
 */
#include "platform/Memory.h"

#include "base/Files.h"
#include "base/Json.h"
#include "base/Strings.h"

#include <unistd.h>

double residentKilobytes()
{
    const std::vector<std::string> pages = split(readFile("/proc/self/statm").value_or(""), ' ');
    // 500 pages of 4096 bytes give 2000.
    return pages.size() > 1 ? Json(pages[1]).number() * double(sysconf(_SC_PAGESIZE)) / 1024 : 0;
}
