import type { GalleryEntry } from '@/design/gallery-entry';
import { GeneralDropdownEmpty } from './GeneralDropdownEmpty';
import { GeneralDropdownItem } from './GeneralDropdownItem';
import { GeneralDropdownPanel } from './GeneralDropdownPanel';

const gallery: GalleryEntry = {
  title: '下拉列表',
  states: {
    单选行: (
      <GeneralDropdownPanel ariaLabel="单选">
        <GeneralDropdownItem label="普通" />
        <GeneralDropdownItem label="键盘所在" active />
        <GeneralDropdownItem label="已选" selected />
        <GeneralDropdownItem label="已选且键盘所在" selected active />
        <GeneralDropdownItem label="停用" disabled />
      </GeneralDropdownPanel>
    ),
    多选行: (
      <GeneralDropdownPanel ariaLabel="多选" multiple>
        <GeneralDropdownItem multiple label="德国" note="1,204 家" />
        <GeneralDropdownItem multiple selected label="荷兰" note="318 家" />
        <GeneralDropdownItem multiple label="波兰" description="近 12 个月有进口记录" />
      </GeneralDropdownPanel>
    ),
    空列表: (
      <GeneralDropdownPanel ariaLabel="空">
        <GeneralDropdownEmpty />
      </GeneralDropdownPanel>
    ),
  },
};
export default gallery;
