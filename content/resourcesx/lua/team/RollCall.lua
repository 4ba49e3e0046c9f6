-- The question whether the team sets off. It is kept here: answers come while its view still loads.
local Events, Team, Views = require 'Events', require 'team/Team', require 'Views'

-- While one is open, "current" has the answers by guid, "ends", and "is_closed" once the captain has to decide.
local RollCall = { SECONDS = 20, current = nil }

Events.Hear('TeamEnterBegin', function()
    RollCall.current = { answers = {}, ends = Time.Now + RollCall.SECONDS }
    Views.Open(Views.TeamCall)
end)

Events.Hear('TeamEnterChange', function(results)
    if not RollCall.current then return end
    for _, result in ipairs(results) do RollCall.current.answers[result.MemberGuid] = result.Result end
end)

Events.Hear('TeamStillEnter', function()
    if RollCall.current then RollCall.current.is_closed, RollCall.current.ends = true, Time.Now + RollCall.SECONDS end
end)

local function finish()
    RollCall.current = nil
    CS.NylUiMgr.Instance:Hide(Views.TeamCall)
end

Events.Hear('TeamEnterEnd', finish)

-- Who is no longer in the team hears no end of it.
Events.Hear('TeamMemberChange', function()
    if not Team.Own() then finish() end
end)

return RollCall
