-- What buttons do. A button that has asked the servers for something waits until they have answered, have refused, or are gone, so that one press
-- sends one request. Then the screens ask for what no push is promised to bring.
local guarded = require 'Guarded'

local Press = {
    -- Called after each press that was answered.
    answered = function() end,
}

-- Before a refused screen is asked for again; then it doubles.
local PAUSE = 1

local requests = CS.Requests

-- The button whose call is under way.
local current

-- How often something that is shown has been refused.
local refusals = 0

-- Asks for something, and calls back when all of it has been dealt with, with whether any of it was refused. Answers whether anything was
-- asked: nothing is without a connection.
function Press.Ask(call, answered)
    requests.Begin()
    guarded(call)
    return requests.End(answered)
end

-- Asks for what the screens show. Nothing else would bring what has been refused, so all that is shown is asked for again, after a pause: once,
-- however much has been refused by then.
function Press.Fetch(call, answered, pause)
    pause = pause or PAUSE
    local before = refusals
    return Press.Ask(call, function(is_refused)
        -- What was refused while a repeat was under way has begun the pauses anew.
        if is_refused and (pause == PAUSE or refusals == before) then
            refusals = refusals + 1
            local number = refusals
            CS.NylGameCore.Instance.TimerMgr:After(pause, function()
                if number == refusals then Press.Fetch(Press.answered, nil, 2 * pause) end
            end)
        end
        if answered then answered() end
    end)
end

local function run(button, call)
    local outer = current
    current = button
    local function release()
        if exists(button) then button.IsWaiting = false end
    end
    -- Until the screens show the outcome, too.
    local is_waiting = Press.Ask(call, function()
        if not Press.Fetch(Press.answered, release) then release() end
    end)
    current = outer
    if is_waiting and exists(button) then button.IsWaiting = true end
end

-- Does what a button is for, unless it waits.
function Press.Click(button, call)
    if not button.IsWaiting then run(button, call) end
end

-- For what a question leads to: the button that has asked it waits, not the one that answers.
function Press.Later(call)
    local button = current
    if not call or not button then return call end
    return function(...)
        local arguments = table.pack(...)
        run(button, function() call(table.unpack(arguments, 1, arguments.n)) end)
    end
end

return Press
