export { ContentCard } from './ContentCard';
export { DataTable, type TableColumn } from './DataTable';
export { Detail, DetailHead, Fact, Facts, Section } from './Detail';
export { FigureStrip, type Figure } from './FigureStrip';
export { FilterTabs, type FilterTab } from './FilterTabs';
export { Form } from './Form';
export { Loaded } from './Loaded';
export { Page, Toolbar } from './Page';
export { ListRow, RowList, type RowFact } from './RowList';
