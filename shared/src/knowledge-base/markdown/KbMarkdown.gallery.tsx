import type { GalleryEntry } from '@/design/gallery-entry';
import { KbMarkdown } from './KbMarkdown';
import type { KbMarkdownProps } from './props';

const PICTURE = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="480" height="240"><rect width="480" height="240" fill="#40d2bf"/></svg>',
)}`;

/** A page with every kind of block, and two headings with the same text. */
const PAGE = `# 户外照明

主营 **LED 筒灯**与露营灯，见[产品目录](/wiki/产品.md)、[理想客户画像](/deliverables/ideal-customer-profile.md)与[官网](https://www.landeng.example)。型号写作 \`LD-210\`，见 ![实拍](data.png)。

1. 室内：筒灯、轨道灯
2. 户外：庭院灯、壁灯，IP65，压铸铝灯体，感应范围八米，两年质保，整批更换时免费寄送备件
   - 黑、灰、铜三色

## 报价与起订量

| 型号 | 名称 | FOB 宁波 | 起订量 |
| --- | --- | ---: | ---: |
| LD-210 | 铝制筒灯 | $4.80 | 300 |
| LS-08 | 太阳能庭院灯，带感应 | $6.40 | 500 |

### 适用场景

> 一家工厂，一个联系人。
>
> 从打样跟到售后。

![LD-210 铝制筒灯](/src/ld-210.png)

---

\`\`\`
开孔 → 接线 → 压紧弹簧 → 通电测试
\`\`\`

### 适用场景

庭院小径与露营地。`;

const nothing = () => undefined;
const page = (density: KbMarkdownProps['density']) => (
  <KbMarkdown
    markdown={PAGE}
    density={density}
    onLinkPress={nothing}
    onPagePress={nothing}
    renderAssetImage={(_, alt) => (
      <img src={PICTURE} alt={alt} style={{ display: 'block', margin: 'auto' }} />
    )}
  />
);

export default {
  title: '企业档案：页面正文',
  wide: true,
  states: {
    阅读: <div style={{ maxWidth: 760 }}>{page('article')}</div>,
    '紧凑，窄': <div style={{ maxWidth: 340 }}>{page('chat')}</div>,
  },
} satisfies GalleryEntry;
