/*
 * Binds lookups of setup data to their server paths: regions, tags, specialties, link icons, form
 * items, version check and page config. The helpers from calls turn each path into a function when
 * the module loads, and a caller's arguments then complete the request.
 */
import type { Id, Named, NamedGroup } from '@contracts/common'
import type { CheckVersion, ConfigParams, LinkIcon, ParsedLink, Region, WeixinConfig } from '@contracts/config'
import type { FormItem } from '@contracts/form'
import { get, getBy, post, type Unfixed } from './calls'

/**
 * A post here names two types, first the body and then the answer, while get and getBy name the
 * answer alone. The path of getCategoryTagsList ends in a slash because the caller's id follows
 * it.
 */
export const configApi = {
  getProfessionList: get<NamedGroup[]>('/api/configure/profession-list'),
  getRegionList: get<Region[]>('/api/configure/region-list'),
  getUserTagList: get<NamedGroup[]>('/api/configure/user-tag-list'),
  getCategoryTagsList: getBy<NamedGroup[]>('/api/configure/category-tag-list/'),
  getSpecialtyList: get<Named[]>('/api/configure/specialty-list'),
  getRegionId: post<{ address: string }, Id>('/api/v2/index/region-id'),
  getConfigParams: get<ConfigParams>('/api/configure/param-list'),
  getCheckVersion: get<CheckVersion>('/api/configure/check-version'),
  /** Pictures that recommend the app. */
  getForwardImages: get<string[]>('/api/info/forward-image'),
  getHostSite: post<Unfixed, unknown>('/api/home-page/site/site-id'),
  getDomainName: post<{ url: string }, ParsedLink | null>('/api/other/parse-domain'),
  getLinkList: get<NamedGroup<LinkIcon>[]>('/api/configure/link-icon'),
  getCommunityDomain: post<Unfixed, unknown>('/api/home-page/community/community-id'),
  getFormItem: get<FormItem[]>('/api/configure/form-item'),
  getWeixinConfig: post<{ url: string }, WeixinConfig>('/api/weixin/config'),
}
