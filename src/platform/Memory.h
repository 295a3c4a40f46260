#pragma once

// What this process holds of the machine's memory just now.
double residentKilobytes();
