/*
 * Names the fields of a web answer, which must match its JSON keys.
 */
#include "framework/Response.h"

DESCRIBE_RECORD(Response, error_msg, success, currency)
