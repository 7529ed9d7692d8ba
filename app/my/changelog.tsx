export { ChangelogPage as default } from '@/components/changelog/ChangelogPage';
