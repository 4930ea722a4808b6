import { splitWords, translateEntry } from './dictionary';

const read = (lines: string): ReadonlyMap<string, string> =>
  new Map(
    lines.split(/[|\n]/).map((line) => {
      const [name = '', ...english] = line.trim().split(' ');
      return [name, english.join(' ')];
    }),
  );

/** Materials and uses, which stand before any goods: "竹" in "竹砧板". */
const KINDS = read(
  `304 304|316 316|LED LED|竹制 bamboo|竹木 bamboo|竹 bamboo|实木 solid wood|木制 wooden|木质 wooden|木 wooden|不锈钢 stainless steel|碳钢 carbon steel|铸铁 cast iron|铁艺 wrought iron|钢 steel|铝合金 aluminium|铝制 aluminium|铝 aluminium|黄铜 brass|塑料 plastic|硅胶 silicone|橡胶 rubber|陶瓷 ceramic|玻璃 glass|藤编 rattan|藤 rattan|羊毛 wool|羊绒 cashmere|真丝 silk|亚麻 linen|纯棉 cotton|棉 cotton|涤纶 polyester|无纺布 non-woven|帆布 canvas|真皮 leather|牛皮纸 kraft paper|纸 paper
  液压 hydraulic|气动 pneumatic|电动 electric|自动 automatic|手工 handmade|手动 manual|智能 smart|无线 wireless|蓝牙 Bluetooth|太阳能 solar|户外 outdoor|便携式 portable|便携 portable|可折叠 folding|折叠 folding|一次性 disposable|可降解 biodegradable|防水 waterproof|工业 industrial|商用 commercial|家用 household|摩托车 motorcycle|自行车 bicycle|医用 medical|船用 marine|高压 high-pressure|数控 CNC
  宠物 pet|婴儿 baby|儿童 children’s|女士 women’s|男士 men’s|健身 fitness|露营 camping|厨房 kitchen|浴室 bathroom|办公 office|酒店 hotel|圣诞 Christmas`,
);

/** Goods that the dictionary does not contain or translates with another meaning. */
const GOODS = read(
  `桌 tables|椅 chairs|凳 stools|柜 cabinets|床 beds|碗 bowls|盘 plates|勺 spoons|门 doors|窗 windows|伞 umbrellas|阀 valves|泵 pumps|袋 bags|盒 boxes|瓶 bottles|杯 cups|用品 products|玩具 toys|工具 tools|机械 machinery|文具 stationery|礼品 gifts|工艺品 handicrafts|饰品 jewellery
  餐具 tableware|厨具 kitchenware|茶具 tea sets|茶叶 tea|砧板 chopping boards|菜板 chopping boards|保温杯 vacuum flasks|玻璃杯 drinking glasses|调料架 spice racks|锅盖架 pot lid racks|置物架 storage racks|收纳盒 storage boxes|纸箱 cartons|蒸笼 steamers|花瓶 vases|竹篮 bamboo baskets|衣架 clothes hangers|地毯 carpets|沙发 sofas|灯具 LED luminaires|照明 LED luminaires|手电筒 flashlights|冰箱 refrigerators|洗衣机 washing machines|饮水机 water dispensers|耳机 earphones|音箱 speakers|充电宝 power banks
  服装 clothing|童装 children’s wear|手套 gloves|袜子 socks|帽子 hats|围巾 scarves|拖鞋 slippers|T恤 T-shirts|衬衫 shirts|内衣 underwear|泳衣 swimwear|背包 backpacks|行李箱 suitcases|箱包 luggage|面料 fabrics|化妆品 cosmetics|护肤品 skin care products|自行车 bicycles|足球 footballs|宠物推车 pet strollers|喂食器 feeders
  接头 fittings|快速接头 quick couplings|管件 pipe fittings|法兰 flanges|水泵 water pumps|密封件 seals|密封圈 sealing rings|机械密封 mechanical seals|紧固件 fasteners|螺丝 screws|五金 hardware|水龙头 taps|铜管 copper pipes|钢管 steel pipes|砂轮 grinding wheels|电机 electric motors|电磁阀 solenoid valves|传感器 sensors|模具 moulds|机床 machine tools|地板 flooring|瓷砖 ceramic tiles|大理石 marble`,
);

/** Whether a name ends with goods of the table: "户外家具". A single sign is not enough: "部门" is no door. */
export const endsWithGoods = (name: string): boolean =>
  [...GOODS.keys()].some((goods) => goods.length > 1 && name.endsWith(goods));

/** The English name of goods in lower case, undefined when there is doubt. */
export function translateGoods(name: string): string | undefined {
  const words = name.replaceAll(/[\s的]/g, '');
  const known = GOODS.get(words) ?? translateEntry(words);
  if (known !== undefined) return known || undefined;
  const kind = [...KINDS.keys()].find((one) => words.startsWith(one)) ?? '';
  // "木工机械" has nothing to do with "木".
  if (!kind || splitWords(words)[0]!.length > kind.length) return undefined;
  const goods = translateGoods(words.slice(kind.length));
  const english = `${KINDS.get(kind)} `;
  return goods?.startsWith(english) ? goods : goods && english + goods;
}
