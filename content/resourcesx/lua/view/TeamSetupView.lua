-- What a team is for: for a new one, or for the captain's own. It comes with the room to begin with.
local Team, Window = require 'team/Team', require 'part/Window'
local Player = require 'part/Player'

local TeamSetupView = {}

function TeamSetupView:OnInit()
    local panel = Window.New(self)
    self.panel, self.rooms = panel, panel:List('Rooms', Team.FillRoom, { choose = function() end })
    self.lowest, self.highest = panel:Amount('Lowest'), panel:Amount('Highest')
    self.description, self.match = panel:Find('Description', CS.InputField), panel:Find('Match/Switch', CS.Toggle)
    self.rooms:Show(Team.Rooms())
end

function TeamSetupView:OnShow(room_id)
    local team = Team.Own()
    self.panel:Write('Ribbon/Title', team and 'Team settings' or 'New team')
    self.panel:Button('Confirm', team and 'SAVE' or 'CREATE', function() self:Confirm(team) end)
    self.panel:SetActive('Match', team)
    self.lowest:SetRange(1, Team.HIGHEST_LEVEL, team and team.m_LvMin or 1)
    self.highest:SetRange(1, Team.HIGHEST_LEVEL, team and team.m_LvMax or Team.HIGHEST_LEVEL)
    self.description.Content = team and team.m_Desc or ''
    self.match.IsOn = team ~= nil and Team.IsSearching(team)
    local chosen = 1
    for number, room in ipairs(self.rooms.rows) do
        if room.id == room_id then chosen = number end
    end
    self.rooms:Choose(chosen)
    self.rooms:Reveal(chosen)
end

function TeamSetupView:Confirm(team)
    local avatar, room, text = Player.Avatar(), self.rooms.chosen.id, self.description.Content
    local lowest, highest = math.min(self.lowest.value, self.highest.value), math.max(self.lowest.value, self.highest.value)
    self:Close()
    if not team then return avatar:CreateTeam(room, lowest, highest, text) end
    -- A full team looks for nobody.
    local searches = self.match.IsOn and team.m_Members.Count < Team.PLACES
    Team.Search(team, searches, function() avatar:TeamChangeSettings(room, lowest, highest, searches) end)
    if text ~= team.m_Desc then avatar:TeamEditDesc(text) end
end

return TeamSetupView
