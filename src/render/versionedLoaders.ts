import { DefaultLoadingManager } from 'three'
import { fileAddress } from '@/core/fileAddress'

// Importing this file makes all loaders of three.js request files of the app's current version.
DefaultLoadingManager.setURLModifier(fileAddress)
