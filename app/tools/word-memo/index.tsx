export { WordbooksPage as default } from '@/components/words/WordbooksPage';
