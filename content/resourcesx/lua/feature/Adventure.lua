local Events, Fight, Match, Places = require 'Events', require 'battle/Fight', require 'battle/Match', require 'Places'
local Player, Popup, Room, Views = require 'part/Player', require 'part/Popup', require 'table/Room', require 'Views'

Views.Adventure, Views.Arena, Views.Outcome = 280031, 281031, 282031

Places.Add { name = 'Adventure', icon = 'UI/Battle/adventure', side = 'Left', order = 10, view = Views.Adventure }
Places.Add { name = 'Arena', icon = 'UI/Arena/arena', side = 'Left', order = 20, view = Views.Arena }

Events.Hear('BhvArenaMatchState', function(seconds) Match.SetState(Player.Avatar().ArenaState.Value, seconds) end)
Events.Hear('DomeStateSync', Match.SetState)
for _, event in ipairs { 'ArenaPersonMemberChange', 'DomeLastPlayerCount' } do Events.Hear(event, Match.SetLeft) end

-- He has asked for the match, so he is not asked again.
Events.Hear('BhvArenaMatchSuccess', function() Room.Travel(function() Player.Avatar():OnEnterArenaPrepareRoom(true) end) end)
Events.Hear('StartDomeNotice', function() Room.Travel(function() CS.Gate.Instance:EnterDomeRoom() end) end)

Events.Hear('BatteCompleteNewRecordSync', function(news)
    for _, member in ipairs(news.TeamData and news.TeamData.Members or {}) do
        if Player.Is(member.Guid) then
            Popup.Tip(news.FirstFinish and 'Nobody has won here before you!' or 'A new record: nobody was faster!')
        end
    end
end)

local function count_tasks()
    Places.SetNews('Arena', Fight.TasksWaiting())
end

Events.Hear('CPersonalArenaData', count_tasks)
Events.Hear('ArenaDailyTaskSync', count_tasks)

return {
    OnEnterScene = function(row)
        if not Match.IsFought(row) then Match.Forget() end
        -- After each match, too.
        Player.Avatar():OnGetPersonalArenaData()
    end,
    OnLogout = function() CS.NylGameCore.Instance.NetMgr:StandAlone(false) end,
}
