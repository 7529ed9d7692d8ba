export { ResourceFinder as default } from '@/components/resource-finder/ResourceFinder';
