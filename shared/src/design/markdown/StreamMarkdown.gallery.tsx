import { useEffect, useState } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import { StreamMarkdownWrapper } from './StreamMarkdownWrapper';

const ANSWER = `## 越南太阳能水泵市场概览

东南亚市场对太阳能水泵的需求在过去三年保持增长，采购方多为**工程承包商**与农业合作社，决策周期约为 *六到十周*。**“重点”**客户集中在湄公河三角洲，**CE 认证：**为必备条件。

### 建议先联系的买家

| 公司 | 国家 | 年进口额（USD） | 匹配度 | 联系人 |
| --- | --- | ---: | :---: | --- |
| Green Pump Co., Ltd. | 越南 | 1,280,000 | **92** | nguyen.van.an@greenpump.example |
| Mekong Agro Supply | 越南 | 860,500 | 87 | [官网](https://mekong.example) |
| PT Surya Tani Abadi | 印度尼西亚 | 412,000 | 81 | \`待核实\` |

> 海关数据截至 2025 年 11 月。同一买家可能以不同主体进口，报价前请核对[进口记录](a1/b2/进口记录.pdf)。

1. **核对资质**：查看官网与领英主页
   - 是否有进口许可
   - 是否代理同类品牌
2. **发送首封邮件**：说明 \`MOQ\`、交期与认证，尺寸写成 10*20*30 cm
3. 72 小时内未回复时跟进，预算约 $100 到 $200

- [x] 公司背景调查
- [ ] 发送报价单

#### 到岸成本

单件成本由离岸价 $P_{fob}$、运费 $f$ 与关税率 $t$ 决定：

$$
P_{ddp} = (P_{fob} + f)\\,(1 + t) + \\sum_{i=1}^{n} c_i
$$

---

\`\`\`ts
const leads = await findLeads({ country: 'VN', product: 'solar pump' });
console.log(leads.filter((lead) => lead.score > 80));
\`\`\`

访问 https://www.example.com/catalog，下载产品手册。~~旧版报价~~已失效，流量单位为 m<sup>3</sup>/h。
`;

const DIAGRAM = `\`\`\`mermaid
flowchart LR
  A[找到买家] --> B{资质合格？}
  B -->|是| C[发送报价]
  B -->|否| D[放入观察名单]
  C --> E[寄送样品]
\`\`\`
`;

const HOSTILE = `<script>alert(1)</script>

<img src=x onerror=alert(1)> [点我](javascript:alert(1)) [邮件](mailto:a@b.example) <b onclick="x()">粗体</b> <客户名>

<div style="position:fixed;inset:0">覆盖全屏</div>
`;

function Arriving() {
  const [length, setLength] = useState(0);
  useEffect(() => {
    const timer = setInterval(
      () => setLength((current) => (current > ANSWER.length + 120 ? 0 : current + 4)),
      40,
    );
    return () => clearInterval(timer);
  }, []);
  return (
    <StreamMarkdownWrapper
      content={ANSWER.slice(0, length)}
      isVerySmallScreen={false}
      deferMermaidRender={length < ANSWER.length}
    />
  );
}

export default {
  title: '流式文本',
  wide: true,
  states: {
    回答: <StreamMarkdownWrapper content={ANSWER} isVerySmallScreen={false} />,
    图表: <StreamMarkdownWrapper content={DIAGRAM} isVerySmallScreen={false} />,
    错误的图表: <StreamMarkdownWrapper content={'```mermaid\nflowchart ((\n```'} isVerySmallScreen={false} />,
    等待中的图表: <StreamMarkdownWrapper content={DIAGRAM} isVerySmallScreen={false} deferMermaidRender />,
    小字号: <StreamMarkdownWrapper content={ANSWER.slice(0, 700)} fontSize={14} isVerySmallScreen />,
    外来内容: <StreamMarkdownWrapper content={HOSTILE} isVerySmallScreen={false} />,
    正在到达: Arriving,
  },
} satisfies GalleryEntry;
