#pragma once

#include <string>

struct x509_st;

// How a client recognises its server's key: the SHA-256 of the bits of the certificate's
// subjectPublicKey, as 64 lower-case hexadecimal digits.
std::string KeyPin(const x509_st& certificate);
