export { MyToolsPage as default } from '@/components/apps/MyToolsPage';
