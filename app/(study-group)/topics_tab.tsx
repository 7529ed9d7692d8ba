export { TopicsPage as default } from '@/components/groups/TopicsPage';
