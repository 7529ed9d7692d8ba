export { RandomRecitePage as default } from '@/components/recite/RandomRecitePage';
