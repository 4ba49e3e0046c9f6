-- Questions of other players. They wait for their turn at the edge of the screen, where they cover neither the game nor a way out:
-- { icon, text, yes, accept, is_stale } and, if wanted, { no, decline, kind }.
local Views = require 'Views'

local Notices = { waiting = {} }

local NOTICE, QUIET_SECONDS = 208031, 60

-- By their kinds, until when they are declined without a question.
local quiet = {}

-- It takes the place of an earlier one of its kind.
function Notices.Add(notice)
    if notice.decline and Time.Real < (quiet[notice.kind] or 0) then return notice.decline() end
    local place = #Notices.waiting + 1
    for number, other in ipairs(Notices.waiting) do
        if notice.kind and other.kind == notice.kind then place = number end
    end
    Notices.waiting[place] = notice
    if place == 1 then Notices.Show() end
end

function Notices.First()
    while Notices.waiting[1] and Notices.waiting[1].is_stale() do table.remove(Notices.waiting, 1) end
    return Notices.waiting[1]
end

function Notices.Show()
    if Notices.First() then Views.Open(NOTICE) end
end

-- One is over: with "accept" or "decline" of it, or with neither. One that went stale while it was shown is answered no more.
function Notices.Answer(notice, call)
    for number, other in ipairs(Notices.waiting) do
        if other == notice then
            table.remove(Notices.waiting, number)
            if call then call() end
            break
        end
    end
    Notices.Show()
end

-- Who has declined by himself is not asked again at once: nobody can trap a player by asking on.
function Notices.Quiet(kind)
    if kind then quiet[kind] = Time.Real + QUIET_SECONDS end
end

return Notices
