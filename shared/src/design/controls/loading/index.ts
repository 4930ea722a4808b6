export { ContentErrorBoundary } from './ContentErrorBoundary';
export { EmptyNotice } from './EmptyNotice';
export { LoadFailure } from './LoadFailure';
export { LoadingComponent } from './LoadingComponent';
export { Spinner } from './Spinner';
