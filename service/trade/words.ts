/**
 * Dictionary for the words in Chinese names of goods: first materials and uses, then the goods themselves. An entry has
 * the Chinese word, its translation, and for some the tariff code (HS code) of the goods or of goods made of the material.
 */
const LINES = `
304 304|316 316|LED LED
竹制 bamboo 441919|竹木 bamboo 441919|竹 bamboo 441919|实木 solid wood 442199|木制 wooden 442199|木质 wooden 442199|木 wooden 442199
不锈钢 stainless steel 732393|碳钢 carbon steel 732690|铸铁 cast iron 732690|铁 iron 732690|钢 steel 732690|铝合金 aluminium 761699|铝制 aluminium 761699|铝 aluminium 761699|铜 brass 741980|锌合金 zinc alloy 790700
塑料 plastic 392690|硅胶 silicone 392690|橡胶 rubber 401699|陶瓷 ceramic 691110|玻璃 glass 701399|水晶 crystal 701399|石材 stone 680299
藤编 rattan 460219|藤 rattan 460219|草编 straw 460219|羊毛 wool|羊绒 cashmere|真丝 silk|丝绸 silk|亚麻 linen|纯棉 cotton|棉 cotton|涤纶 polyester|无纺布 non-woven|帆布 canvas|皮革 leather 420500|真皮 leather 420500|牛皮 leather 420500|纸质 paper|牛皮纸 kraft paper|纸 paper
液压 hydraulic|气动 pneumatic|电动 electric|自动 automatic|手工 handmade|手动 manual|智能 smart|无线 wireless|蓝牙 Bluetooth|充电 rechargeable|太阳能 solar|户外 outdoor|室内 indoor|便携 portable|折叠 folding|可折叠 folding|一次性 disposable|环保 eco-friendly|可降解 compostable|防水 waterproof|工业 industrial|商用 commercial|家用 household|车载 car|汽车 automotive|摩托车 motorcycle|自行车 bicycle|医用 medical|医疗 medical|农用 agricultural|农业 agricultural|建筑 construction|船用 marine|高压 high-pressure|精密 precision|数控 CNC|冷冻 frozen|有机 organic
宠物 pet|狗 dog|猫 cat|婴儿 baby|儿童 children's|母婴 baby care|女士 women's|男士 men's|运动 sports|健身 fitness|瑜伽 yoga|露营 camping|钓鱼 fishing|花园 garden|园艺 garden|园林 garden|厨房 kitchen|浴室 bathroom|卫浴 bathroom|办公 office|酒店 hotel|圣诞 Christmas|节日 festive|派对 party|婚庆 wedding|美容 beauty|美甲 nail|化妆 make-up|咖啡 coffee|茶 tea|烧烤 barbecue|烘焙 baking|收纳 storage|包装 packaging|食品 food|调料 spice|锅盖 pot lid|安全 safety|劳保 work safety|消防 fire-fighting|照明 lighting
快速接头 quick couplings 730799|管接头 pipe fittings 730799|接头 fittings 730799|管件 pipe fittings 730799|法兰 flanges 730791|阀门 valves 848180|球阀 ball valves 848180|阀 valves 848180|水泵 water pumps 841370|泵 pumps 841370|胶管 hoses 400922|软管 hoses 400922|油缸 cylinders 841221|气缸 cylinders 841231|轴承 bearings 848210|齿轮 gears 848340|链条 chains 731512|弹簧 springs 732020|紧固件 fasteners 731815|螺丝 screws 731815|螺栓 bolts 731815|螺母 nuts 731816|密封圈 seals 401693|密封件 seals 401693|模具 moulds 848071|刀具 cutting tools 820770|钻头 drill bits 820750|铰链 hinges 830210|滑轨 drawer slides 830242|拉手 handles 830242|把手 handles 830242|锁具 locks 830140|锁 locks 830140|水龙头 taps 848180|花洒 showers 848180|电机 motors 850152|变压器 transformers 850431|电缆 cables 854449|电线 wires 854449|插座 sockets 853669|开关 switches 853650|电池 batteries 850760|充电器 chargers 850440|充电宝 power banks 850760|光伏 photovoltaic|逆变器 inverters 850440|传感器 sensors 903180|配件 parts|零件 parts|设备 equipment|机械 machinery|机床 machine tools
手推车 hand carts 871680|购物车 shopping carts 871680|推车 strollers 871680|轮椅 wheelchairs 871310|滑板车 scooters 871200|自行车架 bicycle racks|轮胎 tyres 401110|轮毂 wheels 870870
砧板 chopping boards|菜板 chopping boards|筷子 chopsticks|筷 chopsticks|勺子 spoons|勺 spoons|叉子 forks|刀叉 cutlery 821599|托盘 trays|餐盘 plates|盘子 plates|盘 plates|碗 bowls|杯垫 coasters|保温杯 vacuum flasks 961700|水杯 drinking bottles|杯子 cups|杯 cups|电水壶 electric kettles 851679|烧水壶 kettles 851679|水壶 water bottles|吸管杯 straw cups|壶 pots|炒锅 woks|平底锅 frying pans|锅具 cookware|锅 pots|蒸笼 steamers|刀 knives|厨具 kitchenware|餐具 tableware|茶具 tea sets|酒具 barware|厨房用品 kitchenware
置物架 racks|晾衣架 drying racks|衣架 hangers|架子 racks|架 racks|收纳盒 storage boxes|盒子 boxes|盒 boxes|箱子 cases|行李箱 suitcases 420212|箱 boxes|篮子 baskets|篮 baskets|筐 baskets|瓶子 bottles|瓶 bottles|罐 jars|桶 buckets|袋子 bags|袋 bags|背包 backpacks 420292|箱包 luggage 420212|手袋 handbags 420222|钱包 wallets 420231|包 bags
家具 furniture 940360|沙发 sofas 940161|椅子 chairs 940179|椅 chairs 940179|桌子 tables 940360|桌 tables 940360|床垫 mattresses 940421|床 beds 940350|柜子 cabinets 940360|柜 cabinets 940360|凳 stools 940179|帐篷 tents 630622|睡袋 sleeping bags 940430|吊床 hammocks 630691|天幕 tarps 630612|雨伞 umbrellas 660199|遮阳伞 parasols 660110|伞 umbrellas 660199|窗帘 curtains 630392|地毯 rugs 570110|挂毯 tapestries 580500|坐垫 seat cushions 940490|毛毯 blankets 630140|毯 blankets 630140|毛巾 towels 630260|浴巾 bath towels 630260|床品 bed linen 630221|床上用品 bed linen 630221|抱枕 cushions 940490|枕头 pillows 940490|面料 fabrics 540752|布料 fabrics 540752|纱线 yarn 520512
服装 clothing 620462|衣服 clothing 620462|童装 children's wear 611120|内衣 underwear 610821|泳衣 swimwear 611241|T恤 T-shirts 610910|羽绒服 down jackets 620193|手套 gloves 611610|袜子 socks 611595|袜 socks 611595|帽子 hats 650500|围巾 scarves 621410|鞋 shoes 640399|牵引绳 leashes 420100|项圈 collars 420100|猫砂 cat litter 250810|猫爬架 cat trees|窝 beds|笼子 cages|笼 cages
饰品 jewellery 711719|首饰 jewellery 711719|手表 watches 910211|眼镜 glasses 900490|假发 wigs 670411|化妆品 cosmetics 330499|化妆刷 make-up brushes 960330|护肤品 skin care 330499|牙刷 toothbrushes 960321|刷子 brushes 960390|刷 brushes 960390|蜡烛 candles 340600|香薰 scented candles 340600|镜子 mirrors 700992|相框 picture frames 441400|画框 picture frames 441400|工艺品 handicrafts|装饰品 decorations|礼品 gifts|玩具 toys 950300|积木 building blocks 950300|毛绒玩具 plush toys 950300|拼图 puzzles 950300|乐器 musical instruments 920290|吉他 guitars 920290|球 balls 950669|渔具 fishing tackle 950790|鱼竿 fishing rods 950710|瑜伽垫 yoga mats 950691|垫子 mats|垫 mats|器材 equipment|用品 supplies|制品 products|产品 products|工具 tools 820559|用具 utensils|套装 sets
灯具 lamps 940511|灯串 string lights 940531|灯 lamps 940511|手机壳 phone cases 392690|手机支架 phone holders|数据线 data cables 854442|耳机 earphones 851830|音箱 speakers 851822|键盘 keyboards 847160|显示屏 displays 852859|摄像头 cameras 852589|无人机 drones 880622|打印机 printers 844332|家电 home appliances 850980|风扇 fans 841451|空调 air conditioners 841510|净水器 water purifiers 842121|空气炸锅 air fryers 851660
瓷砖 tiles 690721|地板 flooring 441875|门窗 doors and windows 761010|门 doors 441829|窗 windows 761010|板材 boards 441239|板 boards|管材 pipes 391723|管 pipes|薄膜 film 392010|膜 film 392010|胶带 tapes 391910|织带 webbing 580632|绳子 ropes 560750|绳 ropes 560750|网 nets 560811|标签 labels 482110|纸箱 cartons 481910|纸盒 paper boxes 481920|纸巾 tissues 481820|贺卡 greeting cards 490900|笔记本 notebooks 482010|笔 pens 960810|文具 stationery 960810|涂料 paints 320910|胶水 glue 350610|化肥 fertilisers 310520|种子 seeds 120991|茶叶 tea 090210|大蒜 garlic 070320|香菇 shiitake mushrooms 071234|蘑菇 mushrooms 071239|蜂蜜 honey 040900|坚果 nuts 200819|零食 snacks 190590|面条 noodles 190219|调味料 seasonings 210390|调味品 seasonings 210390|罐头 canned food 200599|海鲜 seafood 030617|水果 fruit 081190|蔬菜 vegetables 071080
滴灌带 drip tape 391732|滴灌管 drip lines 391732|微喷带 rain hoses 391732|滴头 drippers 842490|喷头 sprinklers 842490|滴灌 drip irrigation|灌溉 irrigation|节水 water-saving|贴片式 flat-emitter|迷宫式 labyrinth|叠片 disc|农资 farm supplies|喂食器 feeders|饮水机 water fountains|风筝 kites 950300|花瓶 vases 691390|石墨 graphite 380110|电极 electrodes 854511|割草机 lawn mowers 843311|滤清器 filters 842123|过滤器 filters 842121|裤 trousers|木工 woodworking|机器 machines|台灯 desk lamps 940521|支架 brackets 830250|皮带 belts 420330|碗碟 dish|碟 plates|刀叉 cutlery 821599|餐盒 lunch boxes|奶瓶 baby bottles 392410|纸尿裤 nappies 961900|口罩 masks 630790|拖把 mops 960390|扫把 brooms 960310|梯子 ladders 761699|千斤顶 jacks 842549|焊条 welding rods 831110|砂轮 grinding wheels 680422|磁铁 magnets 850519|种植 planting|盆栽 potted plants|仿真 artificial|花 flowers 670290|树 trees 670290|羽毛球 shuttlecocks 950669|乒乓球 table tennis|滑板 skateboards 950699|头盔 helmets 650610|护具 protective gear 950699
`;

interface Word {
  english: string;
  hsCode: string;
}
const WORDS = new Map<string, Word>(
  LINES.trim()
    .split(/[|\n]/)
    .map((entry) => {
      const [, chinese = '', english = '', hsCode = ''] = /^(\S+) (.+?)(?: (\d{6}))?$/.exec(entry) ?? [];
      return [chinese, { english, hsCode }];
    }),
);
const LONGEST = Math.max(...Array.from(WORDS.keys(), ({ length }) => length));

/** Splits a name into known words, longest match first; undefined when a part is unknown. */
function splitIntoWords(name: string): Word[] | undefined {
  const words: Word[] = [];
  let rest = name;
  while (rest) {
    const text = /^[\w.%-]+/.exec(rest)?.[0] ?? longestWordAtStart(rest);
    if (!text) return undefined;
    words.push(WORDS.get(text) ?? { english: text, hsCode: '' });
    rest = rest.slice(text.length);
  }
  // A name of only Latin words may be a brand.
  return words.some(({ english }) => !name.includes(english)) ? words : undefined;
}

function longestWordAtStart(text: string): string | undefined {
  for (let length = LONGEST; length > 0; length -= 1)
    if (WORDS.has(text.slice(0, length))) return text.slice(0, length);
  return undefined;
}

/** Translates the name of goods and finds their tariff code: "Bamboo tableware". Of a list, the first two are used. */
export function translateGoods(name: string): Word | undefined {
  const names = name.split(/[、，,/]/);
  const [first, second] = names.map(translateOne);
  if (names.length === 1) return first;
  if (!first || !second) return undefined;
  return {
    ...first,
    english: `${first.english} and ${second.english.charAt(0).toLowerCase()}${second.english.slice(1)}`,
  };
}

function translateOne(name: string): Word | undefined {
  const words = splitIntoWords(name.replaceAll(/[\s的]/g, ''));
  if (!words?.length) return undefined;
  const english = words
    // Only the last word keeps its plural: "Stroller parts".
    .map((word, index) =>
      index < words.length - 1 ? word.english.replace(/(?<=sh|ch|x)es$|(?<![as'])s$/, '') : word.english,
    )
    .join(' ');
  const [first] = words.filter(({ hsCode }) => hsCode);
  return {
    english: english.charAt(0).toUpperCase() + english.slice(1),
    hsCode: first?.hsCode ?? '',
  };
}
