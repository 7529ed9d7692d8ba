export { FeatureRequestsPage as default } from '@/components/requests/FeatureRequestsPage';
