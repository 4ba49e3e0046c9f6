-- Questions to the player that wait for their turn: { text, yes, accept, is_stale } and, if wanted, { no, decline, kind }.
local Views = require 'Views'

local Notices = { waiting = {} }

-- It takes the place of an earlier one of its kind.
function Notices.Add(notice)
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
    if Notices.First() then Views.Open(Views.TeamNotice) end
end

return Notices
