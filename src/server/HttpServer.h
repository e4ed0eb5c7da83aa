#pragma once

#include <cstdint>
#include <functional>
#include <string>

class Service;

/// Serves "POST /<request>" with a JSON body until the program is asked to end. Throws if the port is in use.
void ServeHttp(Service& service, const std::string& address, uint16_t port,
               const std::function<void()>& onStarted);
