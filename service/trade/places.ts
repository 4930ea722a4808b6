/** Cities in China, and ports abroad. */
const CITIES: Record<string, string> = Object.fromEntries(
  '宁波 Ningbo|安吉 Anji|杭州 Hangzhou|义乌 Yiwu|永康 Yongkang|温州 Wenzhou|台州 Taizhou|绍兴 Shaoxing|嘉兴 Jiaxing|湖州 Huzhou|金华 Jinhua|丽水 Lishui|上海 Shanghai|苏州 Suzhou|无锡 Wuxi|常州 Changzhou|南京 Nanjing|南通 Nantong|扬州 Yangzhou|徐州 Xuzhou|深圳 Shenzhen|广州 Guangzhou|东莞 Dongguan|佛山 Foshan|中山 Zhongshan|江门 Jiangmen|汕头 Shantou|潮州 Chaozhou|揭阳 Jieyang|厦门 Xiamen|福州 Fuzhou|泉州 Quanzhou|晋江 Jinjiang|德化 Dehua|青岛 Qingdao|济南 Jinan|临沂 Linyi|潍坊 Weifang|烟台 Yantai|天津 Tianjin|北京 Beijing|石家庄 Shijiazhuang|沧州 Cangzhou|安平 Anping|大连 Dalian|沈阳 Shenyang|武汉 Wuhan|长沙 Changsha|醴陵 Liling|郑州 Zhengzhou|许昌 Xuchang|合肥 Hefei|南昌 Nanchang|景德镇 Jingdezhen|成都 Chengdu|重庆 Chongqing|西安 Xi’an|昆明 Kunming|南宁 Nanning|昆山 Kunshan|太仓 Taicang|常熟 Changshu|江阴 Jiangyin|慈溪 Cixi|余姚 Yuyao|海宁 Haining|诸暨 Zhuji|乐清 Yueqing|玉环 Yuhuan|顺德 Shunde|惠州 Huizhou|珠海 Zhuhai|莆田 Putian|石狮 Shishi|衡水 Hengshui|邢台 Xingtai|邯郸 Handan|唐山 Tangshan|廊坊 Langfang|保定 Baoding|威海 Weihai|淄博 Zibo|菏泽 Heze|曹县 Caoxian|哈尔滨 Harbin|长春 Changchun|西宁 Xining|兰州 Lanzhou|银川 Yinchuan|乌鲁木齐 Urumqi|拉萨 Lhasa|呼和浩特 Hohhot|贵阳 Guiyang|太原 Taiyuan|海口 Haikou|汉堡 Hamburg|鹿特丹 Rotterdam|安特卫普 Antwerp|格丁尼亚 Gdynia|格但斯克 Gdansk|勒阿弗尔 Le Havre|费利克斯托 Felixstowe|热那亚 Genoa|巴塞罗那 Barcelona|瓦伦西亚 Valencia|洛杉矶 Los Angeles|长滩 Long Beach|纽约 New York|迪拜 Dubai|吉达 Jeddah|曼萨尼约 Manzanillo|桑托斯 Santos|孟买 Mumbai|悉尼 Sydney|墨尔本 Melbourne|横滨 Yokohama|釜山 Busan|新加坡 Singapore|胡志明 Ho Chi Minh City|拉各斯 Lagos|蒙巴萨 Mombasa'
    .split('|')
    .map((line) => line.split(/ (.*)/) as [string, string]),
);
/** The most specific known city in a text: "宁波" in "浙江宁波"; '' when none is known. */
export const cityIn = (text: string): string =>
  Object.keys(CITIES)
    .filter((name) => text.includes(name))
    .toSorted((a, b) => text.indexOf(b) - text.indexOf(a))[0] ?? '';

export const cityInEnglish = (text: string): string | undefined => CITIES[cityIn(text)];

export const DELIVERY_TERM =
  /(EXW|FCA|FOB|CFR|CIF|CPT|CIP|DAP|DDP)\s*([A-Z][a-z]+(?: [A-Z][a-z]+)?|\p{sc=Han}{2,5})/u;
/** A delivery term with its place in English: "FOB Ningbo" for "FOB 宁波". */
export function deliveryTermIn(text: string): string | undefined {
  const [, term, place = ''] = DELIVERY_TERM.exec(text) ?? [];
  const port = /^[A-Z]/.test(place) ? place : cityInEnglish(place);
  return port && `${term} ${port}`;
}
