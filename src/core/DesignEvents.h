#pragma once

#include <optional>
#include <string>

// Tells the services that follow players' progress, with one figure under that key. A `worth` is added up over all
// events of that name.
void sendDesignEvent(const std::string& name, const std::string& paramKey, int paramValue,
                     std::optional<double> worth = {});
