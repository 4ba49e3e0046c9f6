-- The map of the communities, one at a time.
local Config, Home, Items = require 'part/Config', require 'home/Home', require 'bag/Items'
local Lists, Views, Words = require 'Lists', require 'Views', require 'part/Words'

local TownPage = {}

local gate = CS.Gate.Instance

function TownPage:Init()
    self.number = 1
    self.pager = self.page:Pager('Pager', function(number)
        self.number, self.chosen = number, nil
        self:Show()
    end)
    self.view:Hear('BhvGetCommunityHouseInfo', function(_, level, name, pieces, charm, prosperity)
        if not self.chosen then return end
        self.chosen.name = name
        self.chosen.facts = ('Level %d  ·  %d pieces  ·  charm %s  ·  prosperity %s'):format(level, pieces, Words.Number(charm), Words.Number(prosperity))
        self:Show()
    end)
    self.view:Hear('ChangeHouseOwner', function()
        if self.chosen then self:Choose(self.chosen) end
    end)
end

function TownPage:Ask()
    self.chosen = nil
    gate:GetHomeCommunityInfo()
end

-- The answer does not say which house it is about, so only the chosen one is asked for.
function TownPage:Choose(place)
    self.chosen = place
    if place.house.m_OwnerGuid ~= 0 then gate:DoGetCommunityHouseInfo(place.community, place.street, place.index) end
    self:Show()
end

function TownPage:FillHouse(cell, place)
    local house = place.house
    local is_own = house.m_OwnerGuid == gate.PlayerEntityID
    cell:Picture('Icon', house.m_OwnerGuid ~= 0 and 'UI/Icon/home' or 'UI/Home/plot')
    cell:Write('Number', is_own and '<color=#ffe27a>Yours</color>' or 'No. ' .. house.m_HouseNumber)
    cell:SetActive('Chosen', self.chosen and self.chosen.house == house)
    cell:OnClick('', function() self:Choose(place) end)
end

function TownPage:ShowChosen()
    local detail, place, deed = self.page:At('Detail'), self.chosen, Config.Constant('HomeTitleDeed')
    local owner = place and place.house.m_OwnerGuid
    local title, words, offer = 'Choose a house', 'See who lives there, or buy one that is free.', nil
    if owner == 0 then
        title, words = ('No. %d is free'):format(place.house.m_HouseNumber), 'With a house in the town, everybody finds your home.'
        offer = { 'BUY', function() gate:DoBuyNewHouse(place.community, place.street, place.index) end }
        if Items.Owned(deed) > 0 then offer.things = { { deed, 1 } } else offer.gold = Config.Constant('HousePrice') end
    elseif owner then
        title, words = place.name or '', place.facts or ''
        offer = owner ~= gate.PlayerEntityID and { 'KNOCK', function() Views.Open(Views.HomeDoor, owner) end } or nil
    end
    detail:WritePlain('Title', title)
    detail:Write('Words', words)
    Home.Offer(detail:At('Offer'), offer)
end

function TownPage:Show()
    local communities = Lists.Sorted(gate.m_CommunityMgr and gate.m_CommunityMgr.m_CommunityMgrData or {}, 'm_CommunityNumber')
    local community = communities[self.number]
    self.pager:Show(self.number, #communities)
    self.page:Write('Name', community and 'Community ' .. community.m_CommunityNumber or '')
    self.page:Cells('Streets/Street', Lists.Sorted(community and community.m_CommunityData or {}, 'm_StreetNumber'), function(row, street)
        local places = {}
        for _, house in ipairs(street.m_StreetData) do
            places[#places + 1] = { house = house, community = community.m_CommunityNumber, street = street.m_StreetNumber, index = #places }
        end
        row:Write('Name', 'Street ' .. street.m_StreetNumber)
        row:Cells('Houses/House', places, function(cell, place) self:FillHouse(cell, place) end)
    end)
    self:ShowChosen()
end

return TownPage
