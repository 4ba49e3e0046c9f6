-- The map of the communities, one at a time.
local Config, Home, Items, Lists = require 'part/Config', require 'home/Home', require 'part/Items', require 'Lists'
local Player, Popup, Views, Words = require 'part/Player', require 'part/Popup', require 'Views', require 'part/Words'

local TownPage = {}
TownPage.__index = TownPage

local gate = CS.Gate.Instance

function TownPage.New(view, page)
    local self = setmetatable({ page = page, number = 1 }, TownPage)
    self.pager = page:Pager('Pager', function(number)
        self.number, self.chosen = number, nil
        self:Show()
    end)
    view:Hear('BhvGetCommunityHouseInfo', function(_, level, name, pieces, charm, prosperity)
        if not self.chosen then return end
        self.chosen.name = name
        self.chosen.facts = ('Level %d  ·  %d pieces  ·  charm %s  ·  prosperity %s'):format(level, pieces, Words.Number(charm), Words.Number(prosperity))
        self:Show()
    end)
    return self
end

function TownPage:Fetch()
    gate:GetHomeCommunityInfo()
end

-- The answer does not say which house it is about, so only the chosen one is asked for.
function TownPage:Choose(place)
    self.chosen = place
    if place.owner ~= 0 then gate:DoGetCommunityHouseInfo(place.community, place.street, place.index) end
end

function TownPage:FillHouse(cell, place)
    local is_chosen = self.chosen and self.chosen.number == place.number
    if is_chosen and self.chosen.owner ~= place.owner then self:Choose(place) end
    cell:Picture('Icon', place.owner ~= 0 and 'UI/Icon/home' or 'UI/Home/plot')
    cell:Write('Number', Player.Is(place.owner) and '<color=#ffe27a>Yours</color>' or 'No. ' .. place.number)
    cell:SetActive('Chosen', is_chosen)
    cell:OnClick('', function()
        self:Choose(place)
        self:Show()
    end)
end

function TownPage:ShowChosen()
    local detail, place, deed = self.page:At('Detail'), self.chosen, Config.Constant('HomeTitleDeed')
    local owner, home = place and place.owner, Home.Own()
    local title, words, offer = 'Choose a house', 'See who lives there, or buy one that is free.', nil
    if owner == 0 and (not home or Home.Where(home)) then
        title = ('No. %d is free'):format(place.number)
        words = home and 'To move here, first give up your house under My Home.' or 'To move here, first buy a home under My Home.'
    elseif owner == 0 then
        local has_deed = Items.Owned(deed) > 0
        local price, currency = has_deed and 1 or Config.Constant('HousePrice'), has_deed and deed or nil
        title, words = ('No. %d is free'):format(place.number), 'With a house in the town, everybody finds your home.'
        offer = { 'BUY', function()
            Popup.Buy({ thing = 'house No. ' .. place.number, price = price, currency = currency }, function()
                gate:DoBuyNewHouse(place.community, place.street, place.index)
            end)
        end, things = has_deed and { { deed, 1 } } or nil, gold = not has_deed and price or nil }
    elseif owner then
        title, words = place.name or '', place.facts or ''
        offer = not Player.Is(owner) and { 'KNOCK', function() Views.Open(Views.HomeDoor, owner) end } or nil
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
            places[#places + 1] = {
                number = house.m_HouseNumber, owner = house.m_OwnerGuid,
                community = community.m_CommunityNumber, street = street.m_StreetNumber, index = #places,
            }
        end
        row:Write('Name', 'Street ' .. street.m_StreetNumber)
        row:Cells('Houses/House', places, function(cell, place) self:FillHouse(cell, place) end)
    end)
    self:ShowChosen()
end

return TownPage
