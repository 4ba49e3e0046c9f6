local Bids, FindPage, GroupPage, MembersPage = require 'team/Bids', require 'team/FindPage', require 'team/GroupPage', require 'team/MembersPage'
local Team, Window, Words = require 'team/Team', require 'part/Window', require 'part/Words'
local Player = require 'part/Player'

local TeamView = {}

local FIND, MEMBERS, APPLICATIONS, GROUP = 1, 2, 3, 4

local function fill_application(cell, applicant)
    local _, is_captain = Team.Own()
    Team.Head(cell, 'Head', applicant.Guid, applicant.Level, false)
    cell:WritePlain('Name', applicant.NickName)
    cell:Write('About', 'Strength ' .. Words.Number(applicant.FightScore))
    Team.Offer(cell, 'Refuse', 'REFUSE', is_captain and function() Player.Avatar():TeamApplyAnalysis(applicant.Guid, false) end)
    Team.Offer(cell, 'Accept', 'ACCEPT', is_captain and function() Player.Avatar():TeamApplyAnalysis(applicant.Guid, true) end)
end

function TeamView:OnInit()
    self.panel = Window.New(self, 'Team', { money = true })
    self.tabs = self.panel:Tabs('Tabs', { 'Find a team', 'My team', 'Applications', 'Gold group' }, function() self:Fill() end)
    self.find = FindPage.New(self, self.panel:At('Findateam'))
    self.group = GroupPage.New(self, self.panel:At('Goldgroup'))
    self.applications = self.panel:List('Applications/List', fill_application, { empty = 'Players who ask to join your team will be listed here.' })
    for _, event in ipairs(Team.EVENTS) do self:Hear(event, self.Fill) end
end

function TeamView:OnShow()
    if not Player.Avatar() then return end
    self.has_team = nil
    self:Fill()
end

function TeamView:Fetch()
    Player.Avatar():GetSelfTeamInfo()
end

function TeamView:Fill()
    local team, is_captain = Team.Own()
    if self.has_team ~= (team ~= nil) then self:Turn(team ~= nil) end
    if not team then return self.find:Fill() end
    self.tabs:Mark(APPLICATIONS, team.m_Applys.Count)
    self.tabs:Mark(GROUP, Bids.Current(team.BidItems) ~= nil)
    if self.tabs.number == MEMBERS then
        MembersPage.Fill(self.panel:At('Myteam'), team, is_captain)
    elseif self.tabs.number == GROUP then
        self.group:Fill(team, is_captain)
    else
        local applicants = {}
        for _, applicant in pairs(team.m_Applys) do applicants[#applicants + 1] = applicant end
        self.applications:Show(applicants)
    end
end

-- The first tab is for a player without a team, the others are for a member.
function TeamView:Turn(has_team)
    self.has_team, self.page = has_team, not has_team and self.find or nil
    for number, tab in ipairs(self.tabs.tabs) do tab:SetActive('', has_team ~= (number == FIND)) end
    self.tabs:Show(has_team and MEMBERS or FIND)
    if not has_team then self.find:Open() end
end

return TeamView
