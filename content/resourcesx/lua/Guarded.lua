-- Calls a function and answers with its result. A mistake in it is logged, and keeps nobody else from his work.
return function(call, ...)
    local is_fine, result = xpcall(call, debug.traceback, ...)
    if is_fine then return result end
    CS.Log.Error(tostring(result))
end
