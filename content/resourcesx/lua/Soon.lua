-- Makes a function that may be called any number of times at once: "call" follows a single time, in the next frame. It is for what looks at a
-- whole list anew, when the servers tell of the entries one by one.
return function(call)
    local is_due = false
    return function()
        if is_due then return end
        is_due = true
        CS.NylGameCore.Instance.TimerMgr:After(0.001, function()
            is_due = false
            call()
        end)
    end
end
