export { LoadingComponent, type LoadingComponentProps } from './LoadingComponent';
export { Spinner } from './Spinner';
