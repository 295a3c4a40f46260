#pragma once

#include <string>

// Tells the services that follow players' progress, with one figure under that key.
void sendDesignEvent(const std::string& name, const std::string& paramKey, int paramValue);
