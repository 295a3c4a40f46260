#pragma once

#include <set>
#include <string>

namespace standin {

// Makes a key and a self-signed certificate for these hosts, unless the two files already hold ones that are good for
// all of them at any time. Says whether they do afterwards.
bool provideCertificate(const std::string& certificatePath, const std::string& keyPath,
                        const std::set<std::string>& hosts);

} // namespace standin
